#!/usr/bin/env bash
# What people and scripts rely on when they call the program: options, files, exit codes, signals.
# Usage: console.sh <program of the pendulum> <library that runs out of memory> [how often to end short runs]
set -e
no_memory=$(realpath "$2") times=${3:-10} run=
home=$(mktemp -d)
trap '[ -z "$run" ] || kill -9 "$run" 2>/dev/null; rm -rf "$home"' EXIT
mkdir "$home/bin"
ln -s "$(realpath "$1")" "$home/bin/qarvion"
PATH=$home/bin:$PATH

fail() {
    printf '%s: %s\n' "$what" "$*" >&2
    tail -n 20 out err >&2
    exit 1
}
# Each check has a folder of its own.
check() { what=$1; cd "$(mktemp -d "$home/XXXXXX")"; }
call() {    # exit code, words
    local expected=$1 status=0
    shift
    qarvion "$@" >out 2>err </dev/null || status=$?
    [ $status = "$expected" ] || fail "qarvion $* ends with $status, not $expected"
}
said() { grep -qF -- "$1" out || fail "It does not say \"$1\""; }
complained() { grep -qF -- "$1" err || fail "It does not complain \"$1\""; }
exists() { local f; for f; do [ -e "$f" ] || fail "$f is missing"; done; }
missing() { local f; for f; do [ ! -e "$f" ] || fail "$f exists"; done; }
same() { [ "$1" = "$2" ] || fail "\"$1\" instead of \"$2\""; }
status_files() {    # the word in them, the one that holds it, the other one
    printf "$1\n\n" | cmp - "$2" && cmp "$2" status. || fail "The status files are wrong"
    missing "$3"
}
finished() { status_files Finished success. failure.; }
failed() { status_files Failed failure. success.; }

setting() { sed -n "s/^ *\([^ ]*\) *# $1 .*/\1/p" "${2:-dsin.txt}" | head -n 1; }
# The experiment of most checks, and changes of it.
experiment() {
    qarvion -i >/dev/null
    local change
    for change in Algorithm=8 Tolerance=1e-6 StopTime=1 nInterval=10 evgrid=0 "$@"; do
        sed -i "0,/# ${change%=*} /s/^ *[^ ]* *# ${change%=*} / ${change#*=} # ${change%=*} /" dsin.txt
        same "$(setting "${change%=*}")" "${change#*=}"
    done
}
# The number of rows, the last two times and the last angle. A run that ends at once has none of them.
cat >"$home/result.py" <<'END'
import scipy.io, sys
parts = ['name', 'dataInfo', 'data_2']
r = scipy.io.loadmat(sys.argv[1], variable_names=parts, chars_as_strings=False)
names = [''.join(c).rstrip() for c in r['name'].T]
data = r['data_2']
angle = data[r['dataInfo'][1, names.index('rod.phi')] - 1]
print(data.shape[1], *(f'{t:g}' for t in data[0, -2:]), *(f'{phi:.4f}' for phi in angle[-1:]))
END
result() { /usr/bin/python3 "$home/result.py" "$1" || fail "$1 cannot be read"; }
holds() { same "$(result "$1")" "$2"; }

# Options

check "help"
call 0 -h
said "qarvion started"
said "  Usage: qarvion [-ehilst]"
finished
call 0 -e -h
complained "only ONE of the action options \"ehilst\" is allowed."
said "  Usage: qarvion"

check "wrong options"
call 2 -q
complained 'illegal option "q".'
said "  Usage: qarvion"
failed
call 2 -w
complained "argument for option -w is missing."
call 2 -1
same "$(cat err)" ""
said "  Usage: qarvion"
call 2 -i -s
complained "only ONE of the action options"
call 2 a b c
said "qarvion: more than two file names given"
call 2 -w nolog -q
same "$(cat out err)" ""
call 0 -w no/such/x.log -h
complained "no/such/x.log"
said "  Usage: qarvion"

check "a command at the end"
call 2 -q -c 'cp status. seen'
cmp seen failure.

check "no experiment"
touch dsres.txt dsres.mat dsshare.txt diagnostics.txt diagnostics_summary.txt eventlog.txt dslin.mat
call 2 nosuch.txt
complained 'Not possible to open file "nosuch.txt": No such file or directory'
missing dsres.* dsshare.txt diagnostics*.txt eventlog.txt
exists dslin.mat

# Files

check "experiments"
call 0 -i a.txt
call 0 -tv a.txt
cmp a.txt dsinver.txt
call 0 -ib a.mat
call 0 -tv a.mat
cmp a.txt dsinver.txt
call 0 -ir
same "$(setting Increment) $(setting nInterval) $(setting Algorithm) $(setting grid)" "1.0000000000000001E-01 0 11 5"
call 2
complained "grid=5 is not possible"

check "files that are read and written"
experiment
cp dsin.txt a.txt
cp a.txt before.txt
call 2 -s a.txt ./a.txt
cmp a.txt before.txt
call 2 -w ./dsin.txt
cmp dsin.txt before.txt
for option in -f -w; do
    call 2 $option x.mat a.txt ./x.mat
    complained 'File "./x.mat" would hold two outputs of this call.'
    call 2 $option dsres.mat a.txt
    missing x.mat dsres.mat
done
call 0 -t ./a.txt a.txt
call 0 a.txt
call 0 -l -w /dev/null a.txt /dev/null
echo 'rod.length' >multIn.csv
echo 'rod.phi' >multOutHeader.csv
call 2 -m -3 multIn.csv
same "$(cat multIn.csv)" rod.length

check "results of earlier runs"
experiment
echo 'rod.length' | tee multIn.csv >multOutHeader.csv
call 0
cp dsres.mat b.txt
call 0 -i a.txt b.txt
call 0 -io a.txt
call 0 -m
call 0 -m dsin.txt b.txt
cmp dsres.mat b.txt
call 0 -w eventlog.txt
said "$(sed 1,4d eventlog.txt)"
ln -s there.mat link.mat
mv dsres.mat there.mat
ln -s link.mat dsres.mat
for i in 1 2; do
    call 0
    [ -L dsres.mat ] && [ -L link.mat ] || fail "The link to the results is gone"
    holds there.mat "11 0.9 1 -1.3663"
    rm there.mat
done

check "an experiment over its own input"
experiment
chmod 604 dsin.txt
cp dsin.txt before.txt
ln -s dsin.txt link.txt
(
    ulimit -f 4
    call 2 -t link.txt link.txt
    complained 'to file "link.txt"'
    call 2 -f dsin.txt
    complained 'to file "dsin.txt"'
)
cmp dsin.txt before.txt
call 0 -t link.txt link.txt
same "$(stat -c %a dsin.txt) $(readlink link.txt)" "604 dsin.txt"
said "creating (initial value result file)"
ln dsin.txt other.txt
call 0 -f dsin.txt
cmp dsin.txt other.txt
same "$(setting StartTime)" 1
mkfifo pipe
cat pipe >read.txt &
call 0 -t dsin.txt pipe
wait
same "$(setting StartTime read.txt)" 1
same "$(echo *.part*)" "*.part*"

check "a small disk"
experiment
export -f call fail same
if unshare -rm true 2>/dev/null; then
    what=$what unshare -rm bash -ec '
        disk() { mkdir "$1"; mount -t tmpfs -o "size=$1" tmpfs "$1"; cp dsin.txt "$1"; cd "$1"; }
        disk 10m
        call 0
        disk "$(df -k --output=used . | tail -n 1 | tr -d " ")k"
        for i in 1 2 3; do call 0; done
        mv dsres.mat dsfinal.txt.part    # as a killed run does
        call 0
        rm dslog.txt err out status. success.
        cat /dev/zero >rest 2>/dev/null || true
        ! qarvion -w nolog -f dsin.txt >/dev/null 2>&1
        cmp dsin.txt ../../dsin.txt'
fi

# Runs

check "a run"
experiment
call 0
finished
said "Number of grid points                   : 11"
holds dsres.mat "11 0.9 1 -1.3663"
same "$(setting StartTime dsfinal.txt) $(setting StopTime dsfinal.txt)" "1 2"
call 0 -s dsfinal.txt two.mat
said "... starting from known values."
holds two.mat "11 1.9 2 0.9724"
call 2 -f no/such/x.txt
complained no/such/x.txt
failed

check "the last point with its events"
experiment evgrid=1
call 0
holds dsres.mat "12 1 1 -1.3663"
said "Number of result points                 : 12"
call 0 -f nolog
holds dsres.mat "11 0.9 1 -1.3663"

check "a closed console"
experiment
qarvion <&- >&- 2>&- || fail "The run fails"
finished
same "$(grep -c "loading" dslog.txt)" 1
holds dsres.mat "11 0.9 1 -1.3663"

check "no results"
experiment lres=0
call 0
said 'results will NOT be written to file "dsres.mat", because "lres=0".'
missing dsres.mat
exists dsfinal.txt

check "a linear model"
experiment
call 0 -l
same "$(/usr/bin/python3 -c "import scipy.io; print(scipy.io.loadmat('dslin.mat')['nx'][0, 0])")" 2
missing dsfinal.txt

check "texts that do not fit"
experiment
qarvion >/dev/full 2>&1 || fail "The run fails"
finished
call 0 -h
for file in dslog.txt:2 success.:0 status.:0; do
    rm -f success. failure. status.
    ln -sf /dev/full "${file%:*}"
    call "${file#*:}"
    same "$(cat err)" "Could not write to file \"${file%:*}\": No space left on device."
    rm "${file%:*}"
done
call 2 -l dsin.txt /dev/full
complained "No space left on device"

check "both streams in one file"
qarvion -q >both 2>&1 || true
same "$(grep -nE "started|illegal|Usage" both | cut -d : -f 1 | tr '\n' ' ')" "1 4 6 "

check "no memory"
experiment
for i in {1..40} $(seq 41 13 1400); do
    status=0
    LD_PRELOAD=$no_memory FAILING_ALLOCATION=$i qarvion >out 2>err || status=$?
    [ $status = 0 ] && continue
    same "$i: $status" "$i: 2"
    grep -qE "[Mm]emory|storage" err || fail "Allocation $i fails without a word"
    failed
done

# A series of runs

check "a series of runs"
experiment
printf '"rod.length";no_such\n1;5\n2\n6\n4 7\n' >multIn.csv
echo 'time "a, b",rod.phi terminal' >multOutHeader.csv
rows() { awk -F ';' 'NR == 1 { print } NR > 1 { printf "%g;%g;%.4f;%g\n", $1, $2, $3, $4 }' multOut.csv; }
expected='time;"a, b";rod.phi;terminal
1;0;-1.3663;1
1;0;-0.5179;1
1;0;0.3494;1'
call 0 -m
same "$(rows)" "$expected"
missing dsres*.mat
call 0 -m -N 5
same "$(rows)" "$expected"
same "$(echo dsres*.mat)" "dsres6.mat dsres7.mat dsres8.mat"
call 0 -mR
same "$(wc -l <multOut.csv)" 34
call 0 -M
same "$(rows)" "$expected"

{ echo rod.length; seq 500; } >multIn.csv
qarvion -m -c 'yes | head -n 1 >answer; echo ${PIPESTATUS[0]}' 2>err | head -n 1 >out || fail "The reader ends the series"
same "$(wc -l <multOut.csv)" 501
finished

printf '"rod.length"\n1\nabc\n' >multIn.csv
call 2 -m
complained abc
same "$(rows)" "$(head -n 2 <<<"$expected")"
missing dsfinal.txt
: >multIn.csv
call 2 -m
complained multIn.csv
rm multIn.csv
call 2 -m
complained multIn.csv
printf '%0899d\n1\n' 0 >multIn.csv
call 1 -m
said "Too long variable name for multi-simulation"

# One of them begins outside of its range.
sed -i '/# rod.length$/s/ 0  0  1 / 0  9  1 /' dsin.txt
printf '"rod.length"\n1\n-1\n2\n' >multIn.csv
echo 'terminal time' >multOutHeader.csv
call 0 -m
same "$(tr '\n' ' ' <multOut.csv)" "terminal;time 1;1 0;0 1;1 "

# While a run goes on

begin() {
    experiment StopTime=1e9 nInterval=0 Increment=1e-3
    qarvion >out 2>err <&0 &
    run=$!
    waitfor "Simulating: Time=" status.
}
waitfor() {    # text, file, how often
    local i
    for ((i = 0; i < 600; i++)); do
        [ "$(cat "$2" 2>/dev/null | grep -cF -- "$1")" -lt "${3:-1}" ] || return 0
        sleep 0.1
    done
    fail "\"$1\" does not come"
}
exit_code() {    # of the run, which must end soon
    local i status=0
    for ((i = 0; i < 600; i++)); do kill -0 $run 2>/dev/null || break; sleep 0.1; done
    [ $i -lt 600 ] || fail "The run does not end"
    wait $run || status=$?
    run=
    code=$status
}
ended() {
    exit_code
    same $code 2
    failed
    result dsres.mat >/dev/null
}
terminated() { same "$(tail -n 1 dslog.txt)" "qarvion terminated since signal $1"; }

check "a request to stop"
begin </dev/null
touch stop.
ended
missing stop.
exists dsfinal.txt

check "two runs in one folder"
experiment
call 0
cp dsin.txt short.txt
sed 's/^.*# lform /0 # lform /' short.txt >text.txt
begin </dev/null
missing success.
echo events >eventlog.txt
kill -INT $run
waitfor "Press CTRL-C twice" dslog.txt
call 2
complained 'File "dsres.mat" is being written by another run.'
call 2 short.txt ./dsres.mat
complained 'File "./dsres.mat" is being written by another run.'
call 0 -h
call 0 -i next.txt
same "$(cat eventlog.txt)" events
waitfor "Press CTRL-C twice" dslog.txt
missing success. failure.
waitfor "Simulating:" status.
call 0 short.txt own.mat
holds own.mat "11 0.9 1 -1.3663"
call 0 text.txt
exists dsres.txt
kill -KILL $run
exit_code
call 0 short.txt
holds dsres.mat "11 0.9 1 -1.3663"

check "two runs at the same moment"
experiment StopTime=1e9 nInterval=0 Increment=1e-3
for ((i = 0; i < times; i++)); do
    rm -f status. dsres.mat
    qarvion >a 2>&1 </dev/null &
    first=$!
    qarvion >b 2>&1 </dev/null &
    run=$! code=0
    while kill -0 $first 2>/dev/null && kill -0 $run 2>/dev/null; do sleep 0.01; done
    refused=$first
    kill -0 $run 2>/dev/null || { refused=$run run=$first; }
    wait $refused || code=$?
    same "$code $(cat a b | grep -c 'File "dsres.mat" is being written by another run.')" "2 1"
    missing success. failure.
    same "$(grep -h "Failed\|another run" status. dslog.txt)" ""
    kill -KILL $run
    exit_code
done

check "two series with one table"
experiment
echo 'rod.length' | tee multIn.csv >multOutHeader.csv
mkfifo rows
qarvion -m -1 rows >out 2>err &
run=$!
exec 3>rows
printf 'rod.length\n1\n' >&3
waitfor 1 multOut.csv
call 2 -m
complained 'File "multOut.csv" is being written by another run.'
call 0 -m -3 own.csv
exec 3>&-
exit_code
same "$code $(cat multOut.csv)" "0 rod.length
1"

check "SIGTERM"
begin </dev/null
kill -TERM $run
ended
terminated "15 raised (= SIGTERM; kill <process-ID>)."
missing dsfinal.txt

check "a look at the run"
begin </dev/null
kill -INT $run
waitfor "Press CTRL-C twice" out
waitfor "Press CTRL-C twice" dslog.txt
kill -TERM $run
ended

check "the menu"
mkfifo keyboard
exec 3<>keyboard
begin <keyboard
press_twice() {    # the first one must have come, or both are one
    kill -INT $run
    while grep -q "^ShdPnd:.*[1-9a-f]" /proc/$run/status; do sleep 0.01; done
    kill -INT $run
}
press_twice
waitfor "Enter command" out
echo "log event true" >&3
waitfor "Write event status =  true" out
echo ln >&3
waitfor "Write dominating component in norm = false" out
: >status.
echo c >&3
waitfor "Simulating: Time=" status.    # it goes on
sleep 2.1
press_twice
waitfor "Integration status probed" out 2
echo q >&3
ended
terminated "2 raised (= SIGINT; <CTRL> C)."
exec 3>&-

check "the menu without a keyboard"
begin </dev/null
press_twice
ended

check "SIGTERM at any moment"
experiment StopTime=1000 nInterval=100000
for ((i = 0; i < times; i++)); do
    rm -f dsres.mat
    qarvion >out 2>err </dev/null &
    run=$!
    sleep "0.$(printf %03d $((RANDOM % 300)))"
    kill -TERM $run 2>/dev/null || true
    exit_code
    [ ! -e dsres.mat ] || result dsres.mat >/dev/null
done
