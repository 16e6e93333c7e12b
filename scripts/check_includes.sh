#!/bin/sh
# Names every include that runs against the order of the folders (docs/architecture.md).
cd "$(dirname "$0")/.."
failed=0

# forbid FOLDERS PATTERN
forbid() {
  for folder in $1; do
    [ -d "$folder" ] && grep -rnE "^#include \"($2)" "$folder" && failed=1
  done
}

# A folder may use those before it; folders joined by a comma don't know each other.
later='tests/|bench/'
for floor in app collectors,albums tools sites browser batch item shell fetch pictures platform toolkit; do
  folders=$(echo "$floor" | tr , ' ')
  for one in $folders; do
    forbid "$one" "$later"
    for other in $folders; do [ "$other" = "$one" ] || forbid "$one" "$other/"; done
  done
  later="$later|($(echo "$floor" | tr , '|'))/"
done
forbid "sites item fetch" 'shell/main_window\.h'

[ $failed = 0 ] || echo "These includes run against the order of the folders." >&2
exit $failed
