#pragma once

#include "game/events/dig/minigame_dig_event.h"
#include "game/events/minigames/token_event_medallion.h"
#include "game/hud/medallions/medallion_input.h"

namespace engine {
class Label;
}

namespace events {

class FIMinigameDigMedallion : public hud::FIEventMedallion {
public:
    engine::Ref<MinigameDigEvent> Event;

    engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) override;
};

class MinigameDigMedallionMono : public CollectingMedallionMono {
public:
    engine::Ref<FIMinigameDigMedallion> Button;

    // Shows the number of covers that can be paid for; "9+" for more than the badge has room for.
    void SetCoverNotification(int currency);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_coverRemovableNotification;
    engine::Ref<engine::Label> m_coverRemovableNotificationLabel;
    int m_maxNumberAmountToShowInNotificationPip = 9;
};

// Counts the tokens, and asks to be opened when the time is up.
class MinigameDigMedallionView : public TokenEventMedallionView {
public:
    MinigameDigMedallionView(MinigameDigMedallionMono& mono, MinigameDigEvent& event, const world::WorldSceneServices& services);

    void PlayArrivalAnimation() override {}

protected:
    void ShowBadge(int tokens) override { m_digMono->SetCoverNotification(tokens); }

private:
    const engine::Ref<MinigameDigMedallionMono> m_digMono;
};

using MinigameDigMedallionKind = MedallionKindOf<MinigameDigEvent, MinigameDigMedallionMono, MinigameDigMedallionView>;

}  // namespace events
