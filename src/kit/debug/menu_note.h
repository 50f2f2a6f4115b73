#pragma once

#include <string>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Label;
class Stage;
}  // namespace engine

namespace debug {

// A line at the foot of the testers' menu. It tells for a moment what a page has done, or why not, where nothing else shows it.
class MenuNote : public engine::Component, public engine::IUpdated {
public:
    static void Show(const engine::Stage& stage, std::string text);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_text;
    float m_secondsLeft = 0;
};

}  // namespace debug
