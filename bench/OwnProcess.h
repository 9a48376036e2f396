#pragma once
#include <cstdlib>
#include <sys/wait.h>
#include <unistd.h>

// Runs a function in a child process, where nothing has been loaded before, and returns its result.
template <class Result>
Result inOwnProcess(Result (*work)()) {
  int ends[2];
  if (pipe(ends) != 0) std::abort();
  const pid_t child = fork();
  if (child == 0) {
    const Result result = work();
    _exit(write(ends[1], &result, sizeof result) == sizeof result ? 0 : 1);
  }
  close(ends[1]);
  Result result;
  const bool isComplete = read(ends[0], &result, sizeof result) == sizeof result;
  close(ends[0]);
  int status = 0;
  if (waitpid(child, &status, 0) != child || status != 0 || !isComplete) std::abort();
  return result;
}
