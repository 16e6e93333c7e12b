#!/bin/sh
# scripts/bench.sh BUILD_FOLDER: builds and runs every measure of bench/, and fails when one does.
# With VANTOREL_RESULTS_ONLY set, times are shown but not judged.
set -eu
cmake --build "$1" --target benches
failed=0
for bench in "$1"/bench/*_bench; do
  # A measure that fails says so, but its program still ends well.
  told=$("$bench" 2>&1) || failed=1
  echo "$told"
  case $told in *"ERROR OCCURRED"*) failed=1 ;; esac
done
exit $failed
