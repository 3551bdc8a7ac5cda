#!/usr/bin/env bash
# A fresh system without ninja and make: what is missing is named, and a failed configuration is forgotten.
# Usage: prepare.sh <tools/prepare.sh>
set -e
prepare=$(realpath "$1")
home=$(mktemp -d)
trap 'rm -rf "$home"' EXIT
cd "$home"
fail() { echo "$*" >&2; exit 1; }

mkdir bin
for tool in bash cat grep ls mkdir mv rm; do ln -s "$(command -v $tool)" bin; done
tool() { printf '#!%s\n%s\n' "$BASH" "$2" >"bin/$1"; chmod +x "bin/$1"; }
tool id 'echo 1000'
tool dpkg-query '[ "${@: -1}" != ninja-build ] && echo "install ok installed"'
# The generator of the first call counts, as long as its cache is there.
tool cmake 'mkdir -p build/CMakeFiles; [ -e build/CMakeCache.txt ] || echo "$*" >build/CMakeCache.txt
if [[ $(cat build/CMakeCache.txt) == *Ninja* ]]; then type ninja; else type make; fi'
on_fresh_system() { PATH=$home/bin "$BASH" -c ". '$prepare'; $1" 2>&1; }

! on_fresh_system 'need $program_packages' >said || fail "Nothing is missing"
[[ $(<said) == *"Missing packages: ninja-build"* ]] || fail "It says $(<said)"
! on_fresh_system configure >said || fail "It configures without make"
tool ninja :
on_fresh_system 'need $program_packages; configure' || fail "It goes on failing with ninja"
rm -r build bin/ninja
tool make :
on_fresh_system 'need $program_packages; configure' || fail "It needs more than make"
