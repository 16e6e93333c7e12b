#!/bin/sh
# Formats the sources by .clang-format; with --check it only says which are not.
cd "$(dirname "$0")/.."
[ "${1:-}" = --check ] && how="--dry-run -Werror" || how=-i
git ls-files -co --exclude-standard -z '*.cpp' '*.h' | xargs -0 -n 40 -P "$(nproc)" clang-format-14 $how
