#pragma once

#include <string>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Engine;
class Label;
class Stage;
}  // namespace engine

namespace debug {

// A line at the foot of the testers' menu, and of a scene that shows one of its pages alone. It tells for a moment what a page has done, or
// why not, where nothing else shows it.
class MenuNote : public engine::Component, public engine::IUpdated {
public:
    static void Show(const engine::Stage& stage, std::string text);
    // Copies the text to the tester's clipboard, and says so.
    static void Copy(engine::Engine& engine, const std::string& text);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_text;
    std::string m_told;
    int m_times = 0;  // how often the same text was told in a row
    float m_secondsLeft = 0;
};

}  // namespace debug
