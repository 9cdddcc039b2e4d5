#pragma once

#include <signal.h>
#include <sys/ptrace.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>
#include <stdexcept>

// Lets a child process do `save` and kills it after so many of its calls to the system: every step of a save
// is one of them. False when it came to its end before.
inline bool KillAfter(int calls, const std::function<void()>& save) {
  const pid_t child = fork();
  if (child == 0) {
    ptrace(PTRACE_TRACEME, 0, nullptr, nullptr);
    raise(SIGSTOP);
    save();
    _exit(0);
  }
  int status = 0;
  waitpid(child, &status, WUNTRACED);
  // It stops as it enters a call and as it leaves it.
  for (int stop = 0; stop < 2 * calls; ++stop) {
    if (ptrace(PTRACE_SYSCALL, child, nullptr, nullptr)) {
      kill(child, SIGKILL);
      throw std::runtime_error("a child process can't be traced here");
    }
    waitpid(child, &status, 0);
    if (!WIFSTOPPED(status)) return false;
  }
  kill(child, SIGKILL);
  waitpid(child, &status, 0);
  return true;
}
