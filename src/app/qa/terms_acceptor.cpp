/*
 * Checks on every update, while the startup scene is active, whether the permissions popup takes
 * input, then ticks its box and presses its accept button.
 */
#include "app/qa/terms_acceptor.h"

#include "app/bootstrap/startup/permissions_popup.h"
#include "app/qa/autoplay/autoplay_utility.h"
#include "engine/ui/toggle.h"

namespace qa {

void TermsAcceptor::AddTo(engine::Stage& stage) {
    engine::SceneObject& object = stage.Create("TermsAcceptor");
    stage.KeepAcrossLoads(object);
    object.Add<TermsAcceptor>();
}

void TermsAcceptor::TryAccept(const engine::Stage& stage, std::string_view acceptButton) {
    const auto popup = stage.Find<bootstrap::FMPermissionsPopup>();
    // Without a popup, or before it is interactive, nothing is pressed; OnUpdate simply tries
    // again next time.
    if (!popup || popup->GetFlowView().InputState() != framework::FlowInputState::Interactive) return;
    popup->Checkbox->SetOn(true);
    TryPressFIButtonInSceneByID(stage, acceptButton);
}

void TermsAcceptor::OnUpdate() {
    const engine::Stage& stage = Object().GetStage();
    if (IsSceneActive(stage, framework::SceneNames::k_startup)) TryAccept(stage, "OnAcceptPressed");
}

}  // namespace qa
