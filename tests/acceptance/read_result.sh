#!/usr/bin/env bash
# The README's lines read the result of the default experiment, and change it.
# Usage: read_result.sh <program> <README>
set -eo pipefail
program=$1 readme=$2
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
"$program" -i
"$program"

lines() { sed -n "/^\`\`\`$1\$/,/^\`\`\`\$/p" "$readme" | grep -v '^```'; }

# Points, end, last speed and greatest distance from a circle of 7.625 m.
{
    # no display here
    echo 'plot = @(x, y) assert(columns(x) > 1 && ! isempty(y)); figure = 0; axis = @(kind) 0; legend = @(varargin) 0;'
    lines octave
    cat <<'END'
x = signal("totalMass.r_0[1]"); y = signal("totalMass.r_0[2]"); v = signal("driver.gearClutchControl.sensedState.v_x");
printf("%d %g %.2f %.1f\n", numel(time), time(end), v(end), max(abs(hypot(x, y) - 7.625)));
END
} >result.m
{
    lines python
    cat <<'END'
v = signal("driver.gearClutchControl.sensedState.v_x")
print(len(time), f"{time[-1]:g} {v[-1]:.2f} {max(abs((x**2 + y**2)**0.5 - 7.625)):.1f}")
END
} >result.py

expected="506 15 4.96 0.1"
for reader in "octave-cli --no-init-file --quiet result.m" "/usr/bin/python3 result.py"; do
    found=$($reader | tail -n 1)
    [ "$found" = "$expected" ] || { echo "$reader: $found instead of $expected" >&2; exit 1; }
done

# A line that finds nothing to change would say nothing.
"$program" -io
grep "^    sed -i " "$readme" >changes
while read -r change; do
    cp dsin.txt before.txt
    bash -c "$change"
    lines=$(diff before.txt dsin.txt | grep -c '^>') || true
    [ "$lines" = 1 ] || { echo "$change changes $lines lines" >&2; exit 1; }
done <changes
[ -s changes ]
