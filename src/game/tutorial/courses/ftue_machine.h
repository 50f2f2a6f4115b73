#pragma once

#include <array>
#include <initializer_list>
#include <memory>

#include "engine/base/enum_names.h"
#include "engine/base/living.h"
#include "game/tutorial/courses/ftue_course_info.h"
#include "game/tutorial/courses/game_ftue_services.h"

namespace conditions {
class GamePrerequisiteInstanceList;
}

namespace framework {
class PrerequisiteInstanceListBase;
}

namespace tutorial {

// Base of course, block and step: each follows some lists of conditions, and moves on when one is met. One call may run through
// many steps and drop the one that began it, so they are shared and hold themselves while they act.
class FTUEMachine : public engine::Living, public std::enable_shared_from_this<FTUEMachine> {
public:
    void DestroyPrerequisites();

protected:
    using enum FTUEListKind;

    explicit FTUEMachine(const GameFTUEServices& services) : m_services(services) {}

    virtual const FTUEInfoBase& Definition() const = 0;
    virtual void OnMet(FTUEListKind kind) = 0;

    // Makes the lists of conditions anew: what has happened before doesn't count for them.
    void Build(std::initializer_list<FTUEListKind> kinds);
    void Drop(std::initializer_list<FTUEListKind> kinds);
    void Poll();

    // Refuses to enter a state from any but the allowed ones.
    template <class State>
    static void CheckEntry(std::string_view entered, State current, std::initializer_list<State> allowed) {
        if (std::ranges::find(allowed, current) == allowed.end()) RefuseEntry(entered, engine::EnumName(current));
    }

    const GameFTUEServices m_services;

private:
    [[noreturn]] static void RefuseEntry(std::string_view entered, std::string_view current);
    void OnProgressChanged(framework::PrerequisiteInstanceListBase& list, bool met, float);

    // The lists by kind. A dropped list stays, marked dead, until its successor is made: while the callback service has still to
    // remove it, no other list may get its address.
    std::array<std::shared_ptr<conditions::GamePrerequisiteInstanceList>, 6> m_lists;
};

}  // namespace tutorial
