#pragma once

#include "app/bootstrap/startup/fs_startup_step.h"
#include "kit/framework/flow/flow_view_mono.h"
#include "kit/framework/flow/flow_view_presentations.h"

namespace engine {
class Toggle;
}

namespace bootstrap {

// What the player has yet to agree to.
enum class PermissionsPopupState { FirstLaunch, TermsAndPrivacyUpdated, TermsUpdated, PrivacyUpdated, None };

class FMPermissionsPopup : public framework::FMAnimated {
public:
    engine::List<engine::Ref<engine::SceneObject>> Panels;  // in the order of PermissionsPopupState
    engine::Ref<engine::Toggle> Checkbox;
    engine::Ref<presentation::AnimationFSMMono> CheckboxAnimator;
    // The accept button's two looks. It can be pressed in both.
    engine::Ref<engine::SceneObject> AcceptButtonEnabledPanel, AcceptButtonDisabledPanel;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVPermissionsPopup : public framework::FVAnimated {
public:
    explicit FVPermissionsPopup(FMPermissionsPopup& mono) : FVAnimated(mono), m_mono(mono) {}

    void Show(PermissionsPopupState state);
    bool IsTicked() const;
    void SetAcceptButtonEnabled(bool enabled);
    void PointAtCheckbox();

private:
    FMPermissionsPopup& m_mono;
};

// Asks the player to agree to the terms and the privacy policy; the first time, with a tick. There is no way on without.
class FSPermissionsPopup : public framework::Screen<FSStartupPopup, FMPermissionsPopup, FVPermissionsPopup> {
public:
    FSPermissionsPopup(StartupSceneServices& services, PermissionsPopupState state) : Screen(services), m_state(state) {}

protected:
    void OnViewProvided() override;
    void StateEntry_Active() override;
    void StateExit_Active() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    void Accept();
    void ShowDocument(const std::string& linkID);

    const PermissionsPopupState m_state;
    int m_termsOpenedCount = 0;
    int m_privacyOpenedCount = 0;
};

}  // namespace bootstrap
