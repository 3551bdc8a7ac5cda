#!/usr/bin/env bash
# The README's lines read the result of the default experiment.
# Usage: read_result.sh <program> <README>
set -e
program=$1 readme=$2
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
cd "$folder"
"$program" -i
"$program"

lines() { sed -n "/^\`\`\`$1\$/,/^\`\`\`\$/p" "$readme" | grep -v '^```'; }

{
    echo 'plot = @(x, y) assert(size(x), size(y));    # no display here'
    lines octave
    cat <<'END'
printf("%d %.5f %.5f %.5f", numel(phi), phi(1), phi(end), r.data_2(3, end));
printf(" %g", r.data_1(2:end, :)); printf("\n");
END
} >result.m
{
    lines python
    cat <<'END'
print(len(time), f"{phi[0]:.5f} {phi[-1]:.5f} {r['data_2'][2, -1]:.5f}", *(f"{x:g}" for x in r["data_1"][1:].T.flat))
END
} >result.py

expected="502 1.50000 -0.39281 -4.09119 9.81 1 9.81 1"
for reader in "octave-cli --no-init-file --quiet result.m" "/usr/bin/python3 result.py"; do
    found=$($reader)
    [ "$found" = "$expected" ] || { echo "$reader: $found instead of $expected" >&2; exit 1; }
done
