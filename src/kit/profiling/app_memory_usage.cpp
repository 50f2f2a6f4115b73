#include "kit/profiling/app_memory_usage.h"

#include <fmt/format.h>
#include <fstream>
#include <malloc.h>

#include "engine/base/log.h"

namespace profiling {

namespace {

constexpr const char* k_processMemory = "/proc/self/smaps_rollup";

void ReadProcessMemory(AppMemoryUsage& usage) {
    std::ifstream file(k_processMemory);
    std::string line;
    std::getline(file, line);  // the address range
    std::string name;
    std::string unit;
    std::int64_t kilobytes = 0;
    while (file >> name >> kilobytes >> unit) {
        if (name == "Pss:") usage.AndroidTotalPssBytes = kilobytes * 1024;
        if (name == "Pss_Anon:") usage.AndroidNativePssBytes = kilobytes * 1024;
    }
    if (usage.AndroidTotalPssBytes == 0) throw engine::Error(fmt::format("{} doesn't tell the memory in use", k_processMemory));
}

}  // namespace

AppMemoryUsage AppMemoryUsage::CaptureHeap() {
    AppMemoryUsage usage;
    const struct mallinfo2 heap = mallinfo2();
    usage.ManagedAllocatedBytes = static_cast<std::int64_t>(heap.arena + heap.hblkhd);
    usage.ManagedHeapUsedBytes = static_cast<std::int64_t>(heap.uordblks + heap.hblkhd);
    return usage;
}

AppMemoryUsage AppMemoryUsage::CaptureAppMemoryUsage() {
    AppMemoryUsage usage = CaptureHeap();
    ReadProcessMemory(usage);
    return usage;
}

std::int64_t AppMemoryUsage::EngineNativeBytes() const { return std::max<std::int64_t>(0, AndroidTotalPssBytes - ManagedAllocatedBytes); }

std::string AppMemoryUsage::ToString() const {
    return fmt::format(
        "ManagedAllocatedBytes: {}\nManagedHeapUsedBytes: {}\nAndroidNativePssBytes: {}\nAndroidTotalPssBytes: {}\n"
        "EstimatedEngineTotalBytes: {}",
        ManagedAllocatedBytes, ManagedHeapUsedBytes, AndroidNativePssBytes, AndroidTotalPssBytes, EstimatedEngineTotalBytes());
}

}  // namespace profiling
