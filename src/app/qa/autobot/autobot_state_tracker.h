#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Label;
}

namespace qa {

// Tells over the game how far the level bot has come. It goes when the bot stops.
class AutobotStateTracker : public engine::Component, public engine::ILateUpdated {
public:
    void OnLateUpdate() override;
    void Close();

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    engine::Ref<engine::Label> m_settingsLabel, m_levelProgressLabel, m_iterationProgressLabel, m_currentMoveInfoLabel;
};

}  // namespace qa
