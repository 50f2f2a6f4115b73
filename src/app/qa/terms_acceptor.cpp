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

void TermsAcceptor::OnUpdate() {
    engine::Stage& stage = Object().GetStage();
    if (stage.SceneName() != framework::SceneNames::k_startup) return;
    const auto popup = stage.Find<bootstrap::FMPermissionsPopup>();
    if (!popup || popup->GetFlowView().InputState() != framework::FlowInputState::Interactive) return;
    popup->Checkbox->SetOn(true);
    TryPressFIButtonInSceneByID(stage, "OnAcceptPressed");
}

}  // namespace qa
