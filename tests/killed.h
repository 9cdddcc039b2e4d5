#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>

// Lets a child process save round after round and kills it at some moment: after its first save, within the
// next one or two. Answers false if it ended by itself.
inline bool SaveUntilKilled(int kill, const std::function<bool(int round)>& save, int round) {
  int ready[2];
  if (pipe(ready)) return false;
  const pid_t child = fork();
  if (child == 0) {
    while (save(round++) && write(ready[1], "", 1) == 1) {
    }
    _exit(1);
  }
  close(ready[1]);
  char byte;
  const bool hasSaved = child > 0 && read(ready[0], &byte, 1) == 1;
  usleep(useconds_t(kill * 37 % 700));
  int status = 0;
  if (child > 0) {
    ::kill(child, SIGKILL);
    waitpid(child, &status, 0);
  }
  close(ready[0]);
  return hasSaved && WIFSIGNALED(status);
}
