#!/usr/bin/env python3
"""Reads the JSON reports of the benchmarks, lists the rows that are over their targets, and fails if there are any.

A counter "target" is the limit of the counter "ratio"; "NAME_target" is that of "NAME_ratio", "NAME_ms" and so on.
"""
import json
import sys

UNITS = ("ratio", "ms", "us", "percent")


def rows_over(report):
    for run in report["benchmarks"]:
        if run.get("aggregate_name", "median") != "median":
            continue
        for key, limit in run.items():
            if not key.endswith("target"):
                continue
            prefix = key[: -len("target")]
            name = next(prefix + unit for unit in UNITS if prefix + unit in run)
            if run[name] > limit:
                yield f"{run['run_name'].split('/iterations')[0]} {run.get('label', '')}: {name} {run[name]:.3g}, target {limit:g}"


def main(paths):
    over = []
    for path in paths:
        with open(path) as file:
            over += rows_over(json.load(file))
    print("\n".join(["Over their targets:"] + over) if over else "Every row is within its target.")
    return 1 if over else 0


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
