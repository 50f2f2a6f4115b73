#include <cstdlib>
#include <gmock/gmock.h>

#include "ctest_list.h"
#include "engine/base/log.h"
#include "kit/foundation/debug.h"
#include "temp_folder.h"

#if __has_feature(address_sanitizer)
// Libraries that keep small allocations until the process ends. They stay loaded, so that the leak checker can tell their leaks
// from ours.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:_dri.so\nleak:libLLVM\nleak:libEGL\nleak:libgallium\n";
}
extern "C" int dlclose(void*) { return 0; }
// Options of the address checker. Its records took a third of the tests' time, so it watches freed memory only until 2 MB more were
// freed, a hundredth of what is usual: some seconds of a quiet scene, but no change of scenes. A report gives bare addresses, and
// the three nearest callers of an allocation. For more, and for the functions' names:
// ASAN_OPTIONS=quarantine_size_mb=256:malloc_context_size=30:external_symbolizer_path=/usr/bin/addr2line
extern "C" const char* __asan_default_options() {
    return "quarantine_size_mb=2:thread_local_quarantine_size_kb=32:malloc_context_size=3:allocator_release_to_os_interval_ms=-1";
}
#endif

int main(int count, char** arguments) {
    // A folder for this run alone, because two runs at the same time must not share files.
    const TempFolder folder;
    setenv("TEST_TMPDIR", (folder.Path() + "/").c_str(), 1);
    testing::InitGoogleMock(&count, arguments);
    if (count == 2 && std::string_view(arguments[1]) == "--list-for-ctest") {
        ctest_list::Print(arguments[0]);
        return 0;
    }
    // Keeps the console quiet, as tests provoke errors on purpose. What they expect of the log they hear through a listener.
    engine::SetLowestLogLevel(testing::FLAGS_gtest_brief ? engine::LogLevel::Silent : engine::LogLevel::Warning);
    // A sound device that swallows everything, on every machine.
    setenv("ALSOFT_DRIVERS", "null", 1);
    setenv("RSVG_LOG", "1", 1);  // has the drawing library log what it leaves out of a drawing
    foundation::DebugManager::Initialise();
    return RUN_ALL_TESTS();
}
