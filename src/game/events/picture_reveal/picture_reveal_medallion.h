#pragma once

#include "game/events/minigames/token_event_medallion.h"
#include "game/events/picture_reveal/picture_reveal_event.h"
#include "game/hud/medallions/medallion_input.h"

namespace events {

// The medallion's button. It opens the introduction until the player has seen it.
class FIPictureRevealMedallion : public hud::FIEventMedallion {
public:
    engine::Ref<PictureRevealEvent> Event;

    engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) override;
};

class PictureRevealEventMedallionMono : public CollectingMedallionMono {
public:
    engine::Ref<FIPictureRevealMedallion> Button;

    void SetCoverNotification(bool isVisible);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_coverRemovableNotification;
};

// The medallion whose badge says that the tokens will do for a cover.
class PictureRevealEventMedallionView : public TokenEventMedallionView {
public:
    PictureRevealEventMedallionView(PictureRevealEventMedallionMono& mono, PictureRevealEvent& event,
                                    const world::WorldSceneServices& services);

protected:
    void ShowBadge(int tokens) override;

private:
    const engine::Ref<PictureRevealEventMedallionMono> m_pictureMono;
};

using PictureRevealMedallionKind = MedallionKindOf<PictureRevealEvent, PictureRevealEventMedallionMono, PictureRevealEventMedallionView>;

}  // namespace events
