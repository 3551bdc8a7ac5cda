#!/usr/bin/python3
"""On a banked road all variables end with the same values, however many points and pieces a run shows.
Usage: same_end.py <program>"""
import os
import re
import subprocess
import sys
import tempfile
import scipy.io

program = os.path.realpath(sys.argv[1])
folder = tempfile.TemporaryDirectory()
os.chdir(folder.name)


def run(**changes):
    with open("dsin.txt", encoding="latin1") as file:
        experiment = file.read()
    for name, value in changes.items():
        experiment, found = re.subn(rf"(?m)^.*( # {name}\b)", rf"{value}\1", experiment, count=1)
        assert found, name
    with open("dsin.txt", "w", encoding="latin1") as file:
        file.write(experiment)
    subprocess.run([program], check=True, capture_output=True)


def read(*matrices):
    result = scipy.io.loadmat("dsres.mat", variable_names=matrices, chars_as_strings=False)
    return [result[matrix] for matrix in matrices]


def last_values():
    info, fixed, moving = read("dataInfo", "data_1", "data_2")
    last = {1: fixed[:, -1], 2: moving[:, -1], 0: moving[:, -1]}    # 0: the time
    return [last[matrix][abs(row) - 1] * (1 if row > 0 else -1) for matrix, row in info[:2].T]


def compare(way):
    """Equal but for what the method leaves open: a tenth of that is usual."""
    values = last_values()
    assert len(values) == len(expected)
    apart = [i for i, value in enumerate(values) if not abs(value - expected[i]) <= 2e-3 * max(1, abs(expected[i]))]
    names = read("name")[0].T if apart else []
    for i in apart[:10]:
        print(f"{way}: {''.join(names[i]).rstrip()} ends at {values[i]:g} instead of {expected[i]:g}")
    return len(apart)


subprocess.run([program, "-io"], check=True, capture_output=True)
run(StopTime=13, Algorithm=8, Tolerance=1e-8, lperf=1, nInterval=300, **{"road.banking": 0.2})
expected = last_values()
different = 0
for intervals in 1, 3:
    run(nInterval=intervals)
    different += compare(f"{intervals} intervals")
run(StopTime=6.5)
os.replace("dsfinal.txt", "dsin.txt")    # goes on for as long again
run()
different += compare("two pieces")
sys.exit(different > 0)
