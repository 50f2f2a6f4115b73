#pragma once

#include <stop_token>
#include <string>
#include <vector>

#include "engine/base/waits.h"

namespace engine {
class Engine;
class SceneObject;
}  // namespace engine

namespace stand_ins {

// Where a phone would show something of its own, this shows a plain sheet that nobody can take for the game. It lies over
// everything, also while the scene changes, until the tester presses the button of an outcome.
//
//     const std::string outcome = co_await m_sheets.Show({"Store", "80 coins for $0.99", "No money moves", {"Pay", "Cancel"}});
class TestSheets : public engine::Living {
public:
    struct Sheet {
        std::string title;
        std::string text;
        std::string reassurance;
        std::vector<std::string> outcomes;  // each is its button's label and name, by which a journey taps it
    };

    explicit TestSheets(engine::Engine& engine) : m_engine(engine) {}

    // Shows one sheet at a time; later ones wait. Stopping takes the sheet away and ends the task with Cancelled.
    engine::Task<std::string> Show(Sheet sheet, std::stop_token stop = {});
    bool IsShowing() const { return m_turn.IsTaken(); }

private:
    engine::SceneObject& Build(const Sheet& sheet, const engine::TaskSource<std::string>& chosen);

    engine::Engine& m_engine;
    engine::TaskLock m_turn;
};

}  // namespace stand_ins
