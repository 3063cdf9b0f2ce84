#pragma once

#include <unistd.h>

namespace engine {

// The one T of this process, for what owns threads. fork() copies no threads, so a copy of the process leaves the
// object that it has inherited alone and makes its own; it must end with _exit(). One thread at a time may ask.
template <class T>
T& perProcess()
{
    static T original;
    static T* object = &original;
    static pid_t owner = getpid();
    if (owner != getpid()) {
        object = new T;
        owner = getpid();
    }
    return *object;
}

} // namespace engine
