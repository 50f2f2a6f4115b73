#pragma once

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

// Runs the call in a process of its own, in which it may raise(SIGKILL).
template <class Call>
void RunInOwnProcess(Call call) {
    const pid_t process = fork();
    if (process == 0) {
        call();
        _exit(0);
    }
    waitpid(process, nullptr, 0);
}
