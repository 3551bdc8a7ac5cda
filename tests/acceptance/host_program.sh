#!/usr/bin/env bash
# The host program of HOSTS.md is built by the command there, and drives the car.
# Usage: host_program.sh <project folder> <build folder>
set -e
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
ln -s "$1"/{include,source,model} "$folder"
ln -s "$2" "$folder/build"
cd "$folder"
sed -n '/^```cpp$/,/^```$/p' "$1/HOSTS.md" | grep -v '^```' >host.cpp
bash -ec "$(grep '^    g++ ' "$1/HOSTS.md")"
found=$(./host | tail -n 1)
[[ $found = "1 s: 7."*" m/s" ]] || { echo "$found" >&2; exit 1; }
