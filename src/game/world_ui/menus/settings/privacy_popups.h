#pragma once

#include "game/world_ui/menus/menu_bases.h"

namespace framework {
class FIAsyncToggle;
}

namespace world_ui {

class FMTermsPrivacyPopup : public FMMenuPopup {};

// Leads to the terms, the privacy policy, the choice about adverts and the deletion of the account.
class FSTermsPrivacyPopup : public framework::Screen<framework::Closable<FSMenu>, FMTermsPrivacyPopup> {
public:
    using Screen::Screen;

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

// Lets the player give or withdraw the consent to adverts that are chosen for them.
class FSConsentPreferencesPopup : public framework::Screen<framework::Closable<world::FSWorldBase>, FMConsentPreferencesPopup> {
public:
    using Screen::Screen;
};

}  // namespace world_ui
