#pragma once

#include "game/framework/world_flow_bases.h"

namespace board {
class GameAvatarPresenter;
}
namespace engine {
class ClipPlayer;
}

namespace world {

class FMTaxiMischiefCard : public FMWorldBase {
public:
    float CardMaxYOffset = 512;  // how high the card's arc rises, in the canvas's units
    // The times are in seconds.
    float CardMovementDuration = 0.75f;
    float PayoutDuration = 0.75f;
    engine::Ref<engine::SceneObject> PayoutObject;  // in the world
    engine::Ref<engine::ClipPlayer> Animation;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Plays the taxi's card: it flies to the opponent, who pays the fare: a third die for the player's next roll.
class FSTaxiMischiefCard : public framework::Screen<FSWorldBase, FMTaxiMischiefCard, class FVTaxiMischiefCard> {
public:
    FSTaxiMischiefCard(WorldSceneServices& services, engine::Component& cardPickerEntryMono, board::GameAvatarPresenter& opponent,
                       engine::Listener<> onCompleted)
        : Screen(services),
          m_cardPickerEntryMono(cardPickerEntryMono),
          m_opponentAvatarPresenter(opponent),
          m_onCompletedDelegate(std::move(onCompleted)) {}

protected:
    bool SendAnalytics() const override { return true; }
    void OnViewProvided() override;
    void StateUpdate_Active() override;

private:
    const engine::Ref<engine::Component> m_cardPickerEntryMono;
    board::GameAvatarPresenter& m_opponentAvatarPresenter;
    const engine::Listener<> m_onCompletedDelegate;
};

}  // namespace world
