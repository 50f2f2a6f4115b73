#pragma once

#include <dlfcn.h>

// Finds the function of a shared library that a test has put its own one before, so that it can play a device with a fault.
template <class Function>
Function* InLibrary(Function&, const char* name) {
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}
