#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace world_ui {

// A picture for each tier of the win streak, from 0 on.
class WinStreakProgressMono : public engine::Component {
public:
    engine::List<engine::Ref<engine::SceneObject>> TierObjects;

    void Describe(engine::Fields& f) override;
};

// Shows the picture of one tier.
class WinStreakProgressView {
public:
    explicit WinStreakProgressView(WinStreakProgressMono& mono) : m_mono(mono) {}

    void SetTier(int tier);

private:
    const engine::Ref<WinStreakProgressMono> m_mono;
};

}  // namespace world_ui
