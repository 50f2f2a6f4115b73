#pragma once

#include "game/world_ui/menus/menu_bases.h"

namespace framework {
class FIAsyncToggle;
}

namespace world_ui {

class FMTermsPrivacyPopup : public FMMenuPopup {};

// The way to the terms, the privacy policy, the choice about adverts and the deletion of the account.
class FSTermsPrivacyPopup : public FSMenu<FMTermsPrivacyPopup> {
public:
    explicit FSTermsPrivacyPopup(world::WorldSceneServices& services) : FSMenu(services) {}

protected:
    bool Handle(const std::string& text, const IFlowMessage&) override;
};

class FMConsentPreferencesPopup : public world::FMWorldBase {
public:
    engine::Ref<framework::FIAsyncToggle> ConsentToggle;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// The player gives or withdraws the consent to adverts that are chosen for them.
class FSConsentPreferencesPopup : public FSMenu<FMConsentPreferencesPopup> {
public:
    explicit FSConsentPreferencesPopup(world::WorldSceneServices& services) : FSMenu(services) {}

protected:
    bool Handle(const std::string& text, const IFlowMessage&) override;
};

}  // namespace world_ui
