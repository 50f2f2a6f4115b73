#pragma once

#include <cstdint>
#include <string>

namespace profiling {

// How much memory the game takes at one moment, in bytes. What the system doesn't tell, as the graphics driver's share, is
// left out.
struct AppMemoryUsage {
    std::int64_t ManagedAllocatedBytes = 0;  // what the heap has taken from the system
    std::int64_t ManagedHeapUsedBytes = 0;   // how much of that is in use
    std::int64_t AndroidNativePssBytes = 0;  // without files mapped into memory
    std::int64_t AndroidTotalPssBytes = 0;   // memory shared with other processes counts in proportion

    static AppMemoryUsage CaptureAppMemoryUsage();
    // Takes only the first two values, which cost next to nothing.
    static AppMemoryUsage CaptureHeap();

    std::int64_t EngineNativeBytes() const;
    std::int64_t EstimatedEngineTotalBytes() const { return ManagedAllocatedBytes + EngineNativeBytes(); }

    // All values as text, a line for each.
    std::string ToString() const;
};

}  // namespace profiling
