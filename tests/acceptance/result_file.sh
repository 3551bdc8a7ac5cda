#!/usr/bin/env bash
# Independent readers look at result files: of whole runs, of a run that goes on, and after its sudden end.
# Usage: result_file.sh <folder of the small models' programs> [how often to end a run]
set -e
programs=$1 times=${2:-3} run=
folder=$(mktemp -d)
trap '[ -z "$run" ] || kill -9 "$run"; rm -rf "$folder"' EXIT
cd "$folder"

fail() { echo "$*" >&2; exit 1; }

# StartTime StopTime Increment nInterval Tolerance MaxFixedStep Algorithm
experiment() {
    { printf '#1\nchar Aclass(3,8)\nAqarvion\n1.4\n\ndouble experiment(7,1)\n'; printf '%s\n' "$@"; } >dsin.txt
}

# Both print the number of rows, and complain if the time falls or a value is missing.
cat >rows.py <<'END'
import numpy, scipy.io
parts = ['Aclass', 'name', 'description', 'dataInfo', 'data_1', 'data_2']
r = scipy.io.loadmat('dsres.mat', variable_names=parts, chars_as_strings=False)
data = r['data_2']
assert (numpy.diff(data[0]) >= 0).all() and numpy.isfinite(data).all()
print(data.shape[1])
END
cat >rows.m <<'END'
try, load('dsres.mat'); end, rows = columns(data_2);
assert(all(diff(data_2(1, :)) >= 0) && all(isfinite(data_2(:))))
printf("%d\n", rows)
END
rows() {
    local python octave
    python=$(/usr/bin/python3 rows.py) || fail "SciPy cannot read the result $1"
    octave=$(octave-cli --no-init-file --quiet rows.m 2>octave.log) || fail "Octave cannot read the result $1: $(cat octave.log)"
    [ "$python" = "$octave" ] || fail "SciPy finds $python rows, Octave $octave $1"
    echo "$python"
}

# The ball turns at three points of time. The file holds its matrices in their order.
experiment 0 2 0 20 1e-8 0 4
"$programs/ball" >/dev/null
[ "$(rows "of the ball")" = 31 ] || fail "The ball has other than 31 rows"
/usr/bin/python3 - <<'END'
import scipy.io
parts = ['Aclass', 'name', 'description', 'dataInfo', 'data_1', 'data_2']
assert [m[0] for m in scipy.io.whosmat('dsres.mat')] == parts
r = scipy.io.loadmat('dsres.mat', chars_as_strings=False)
names = [''.join(c).rstrip() for c in r['name'].T]
time, v = r['data_2'][0], r['data_2'][r['dataInfo'][1, names.index('v')] - 1]
for row, bounce in (5, 0.45152364), (15, 1.17396147), (24, 1.75191173):
    assert (abs(time[row:row + 3] - bounce) < 1e-6).all() and abs(v[row + 1] + 0.8 * v[row]) < 1e-6
END

# While a run goes on its file is whole and grows. So it is when the run is killed.
experiment 0 10000 0.001 0 1e-4 0 4
for ((i = 0; i < times; i++)); do
    rm -f dsres.mat
    "$programs/pendulum" >/dev/null &
    run=$!
    until grep -qs data_2 dsres.mat; do sleep 0.01; done
    before=0
    for look in 1 2; do
        # On a busy machine the run may stand still for a while.
        for ((now = before, looks = 0; now == before && looks < 50; looks++)); do
            sleep "0.$((RANDOM % 3 + 1))$((RANDOM % 10))"
            kill -STOP $run
            now=$(rows "of a run that goes on")
            kill -CONT $run
        done
        [ "$now" -gt "$before" ] || fail "The result does not grow: $before and $now rows"
        before=$now
    done
    kill -KILL $run
    wait $run 2>/dev/null || true
    run=
    [ "$(rows "after a kill")" -ge "$before" ] || fail "Rows are lost"
done

# Where there is no room for a row, the run fails and the file stays whole.
status=0
(trap '' XFSZ; ulimit -f 64; "$programs/pendulum" >/dev/null 2>errors) || status=$?
[ $status = 2 ] || fail "Exit status $status without room for the result"
grep -q 'Error when writing row [0-9]* of matrix "data_2"' errors || fail "No word about the row: $(cat errors)"
rows "of a full disk" >/dev/null
/usr/bin/python3 -c "import scipy.io; scipy.io.loadmat('dsres.mat')"
octave-cli --no-init-file --quiet --eval "load('dsres.mat')" 2>/dev/null
