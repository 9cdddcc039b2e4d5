#pragma once

#include <signal.h>
#include <sys/ptrace.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>
#include <stdexcept>

// Whether the call that a traced child has just left changes files. Memory is asked for at any time, so only
// these make the steps of a save the same each time.
inline bool HasTouchedFiles(pid_t child) {
  __ptrace_syscall_info info{};
  static thread_local uint64_t call = 0;
  ptrace(PTRACE_GET_SYSCALL_INFO, child, sizeof(info), &info);
  if (info.op == PTRACE_SYSCALL_INFO_ENTRY) call = info.entry.nr;
  if (info.op != PTRACE_SYSCALL_INFO_EXIT) return false;
  constexpr uint64_t kSteps[] = {SYS_openat, SYS_write,    SYS_writev,    SYS_fsync,    SYS_fdatasync,
#ifdef SYS_rename
                                 SYS_rename, SYS_unlink,   SYS_link,
#endif
                                 SYS_close,  SYS_renameat, SYS_renameat2, SYS_unlinkat, SYS_linkat};
  return std::find(std::begin(kSteps), std::end(kSteps), call) != std::end(kSteps);
}

// Lets a child process do `save` and kills it after so many of its steps with files. False when it came to
// its end before.
inline bool KillAfter(int steps, const std::function<void()>& save) {
  const pid_t child = fork();
  if (child == 0) {
    ptrace(PTRACE_TRACEME, 0, nullptr, nullptr);
    raise(SIGSTOP);
    save();
    _exit(0);
  }
  int status = 0;
  waitpid(child, &status, WUNTRACED);
  ptrace(PTRACE_SETOPTIONS, child, nullptr, PTRACE_O_TRACESYSGOOD);
  // It stops as it enters a call and as it leaves it.
  for (int done = 0; done < steps; done += HasTouchedFiles(child)) {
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
