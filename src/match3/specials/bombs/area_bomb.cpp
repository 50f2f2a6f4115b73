/*
 * Runs an area bomb through its charging and its blast. While charging, the bomb plays its
 * activating animation and, in one of its modes, also locks the grid input and darkens the scene
 * behind itself. Once activated, the progress over the blast's duration decides how much of the
 * timed damage is applied, and full progress ends the entity.
 */
#include "match3/specials/bombs/area_bomb.h"

#include "match3/core/entities/entity.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/specials/pieces/entity_special_module.h"
#include "match3/specials/pieces/special_extras.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

EntitySpecialAreaBombFSM::EntitySpecialAreaBombFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification,
                                                   DestroyMergingEntities destroyMergingEntities, AreaBombCharging charging)
    : EntitySpecialFSM(module, specification, destroyMergingEntities, k_yieldingTransitions), m_charging(charging) {}

void EntitySpecialAreaBombFSM::EnterActivating() {
    EntitySpecialFSM::EnterActivating();
    SetDuration(Specification().activatingAnimation.Duration());
    PlayAnimation(Specification().activatingAnimation);
}

EntitySpecialFSM::Result EntitySpecialAreaBombFSM::UpdateActivating() {
    EntitySpecialFSM::UpdateActivating();
    // A skipped charge leaves before the darkening below is started in this frame.
    if (SpecialModule().SkipToActivated()) return Result::ToActivated;
    const bool stopsTheGame = m_charging == AreaBombCharging::StopsAndDarkensTheGame;
    if (stopsTheGame) DarkenTheGame();
    Animation().Update(Delta());
    // Both the timed progress and the animation must be over, so whichever takes longer decides
    // when the blast starts.
    if (Progress() < 1 || !Animation().Complete()) return Result::NoTransition;
    if (stopsTheGame) {
        ReleaseGridInput();
        if (View() && View()->SceneEffects()) View()->SceneEffects()->CompleteDarkeningLayerEffect(&Entity());
    }
    return Result::ToActivated;
}

void EntitySpecialAreaBombFSM::DarkenTheGame() {
    // The input is locked even when the bomb has no view or layer to place the darkening with.
    LockGridInput();
    if (!View() || !View()->SceneEffects() || !View()->Layer() || !View()->Order()) return;
    const Maybe<IViewLayer> layer = View()->Layer()->CurrentValue();
    if (!layer) return;
    constexpr float k_darkeningLayerZOffset = 0.135f;  // just behind the bomb
    // Worked out anew in every charging frame, so the darkening follows the bomb if its layer or
    // order changes.
    const float z = layer->GetValueForOrderIndex(View()->Order()->CurrentValue());
    View()->SceneEffects()->InvokeDarkeningLayerEffect(&Entity(), z + k_darkeningLayerZOffset);
}

void EntitySpecialAreaBombFSM::EnterActivated() {
    const auto passenger = SpecialModule().PassengerEntityDamageSettings();
    PlayAnimation(passenger && SpecialModule().IsPassenger() ? passenger->PassengerActivatedAnimation()
                                                             : Specification().activatedAnimation);
    EntitySpecialFSM::EnterActivated();
    SetDuration(BlastDuration());
}

// The blast's length in seconds; with 0 all rings are hit at once.
Number EntitySpecialAreaBombFSM::BlastDuration() const {
    const auto* const area = dynamic_cast<const AreaBombExtraProxySO*>(Specification().extra.get());
    if (!area) return Specification().activatedAnimation.Duration();
    // A radius of 3 at a speed of 6 takes 0.5 seconds. Testing the speed first also keeps a speed
    // of 0 from being a divisor.
    return area->instantBlast || area->blastSpeed <= 0 ? 0 : static_cast<Number>(area->blastRadius) / area->blastSpeed;
}

EntitySpecialFSM::Result EntitySpecialAreaBombFSM::UpdateActivated() {
    Animation().Update(Delta());
    UpdateProgress(FrameDelta());
    // Damage follows the updated progress and comes before the end of the entity, so the frame
    // that reaches full progress still applies its share.
    UpdateTimedDamageApplication(Progress());
    if (Progress() >= 1) Entity().Lifecycle()->TryEndLifecycle();
    return Result::NoTransition;
}

}  // namespace match3
