#!/usr/bin/env bash
# A run that goes on from the final states of another one ends as a single run does, also while the driver brakes.
# What he has integrated over the last second is not among the states, so it is off by some mm/s.
# Usage: go_on.sh <program>
set -e
program=$(realpath "$1")
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"

experiment() {
    cat >dsin.txt <<END
#1
char Aclass(3,8)
Aqarvion
1.4

double experiment(7,1)
0 $1 0 10 1e-6 0 4
END
}
last_values() {
    /usr/bin/python3 - <<'END'
import scipy.io
r = scipy.io.loadmat("dsres.mat", chars_as_strings=False)
names = ["".join(c).rstrip() for c in r["name"].T]
def last(name):
    matrix, row = r["dataInfo"][:2, names.index(name)]
    return r[f"data_{matrix}"][abs(row) - 1, -1]
state = "driver.gearClutchControl.sensedState."
print(f"{r['data_2'][0, -1]:g} {last(state + 'v_x'):.3f} {last(state + 'w'):.3f}")
END
}

experiment 2
"$program" >/dev/null
whole=$(last_values)
experiment 1
"$program" >/dev/null
mv dsfinal.txt dsin.txt
"$program" >/dev/null
found=$(last_values)
awk '{ exit !($1 == $4 && ($2 - $5)^2 < 0.003^2 && ($3 - $6)^2 < 0.002^2) }' <<<"$found $whole" ||
    { echo "$found instead of $whole" >&2; exit 1; }
echo "$found"
