#include <cstdlib>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/debug/debug_menu_page.h"

namespace analytics {

namespace {

// Its constructor has the pure virtual function called, before a derived class can provide one.
class Unfinished {
public:
    Unfinished() { CallFromOutside(*this); }
    virtual ~Unfinished() = default;

private:
    static void CallFromOutside(Unfinished& object) { object.Missing(); }
    virtual void Missing() = 0;
};
class Finished : public Unfinished {
    void Missing() override {}
};

// Ends the game in the ways in which a phone's crash reports know it to end. Nothing is saved first.
class CrashLoggingDebugPage : public debug::DebugMenuPage {
public:
    void ForceAccessViolationCrash() {
        int* volatile nowhere = nullptr;
        *nowhere = 1;
    }
    void ForceFatalErrorCrash() { __builtin_trap(); }
    void ForceAbortCrash() { std::abort(); }
    void ForcePureVirtualFunctionCrash() { Finished(); }

    void Describe(engine::Fields& f) override {
        using Page = CrashLoggingDebugPage;
        DebugMenuPage::Describe(f);
        f("ForceAccessViolationCrash", &Page::ForceAccessViolationCrash)("ForceFatalErrorCrash", &Page::ForceFatalErrorCrash);
        f("ForceAbortCrash", &Page::ForceAbortCrash)("ForcePureVirtualFunctionCrash", &Page::ForcePureVirtualFunctionCrash);
    }
};

const engine::Registered<CrashLoggingDebugPage> s_crashTestPage;

}  // namespace

}  // namespace analytics
