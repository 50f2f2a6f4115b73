#pragma once

#include "kit/debug/debug_menu_page.h"

namespace sweepstakes {
class SweepStakeService;
}

namespace debug {

// A row for the player's tickets. Only a testers' adapter lets them be changed.
class SweepStakesCurrencyDebugItem : public engine::Component {
public:
    void Init(sweepstakes::SweepStakeService& service);
    void RefreshAmountLabel();
    void OnPlusPressed(int amount);
    // Adds the amount, too: the minus button's amount is below 0 already.
    void OnMinusPressed(int amount) { OnPlusPressed(amount); }

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_amountLabel;
    engine::Ref<sweepstakes::SweepStakeService> m_service;
};

// Shows which of the sweepstakes' switches are on, in green, and which are off, in red.
class SweepStakeDebugPage : public DebugMenuPage {
public:
    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<SweepStakesCurrencyDebugItem> m_currencyItem;
    engine::Ref<engine::SceneObject> m_killSwitch, m_skillQuestion, m_signedIn, m_terms;  // each an image with a label
};

}  // namespace debug
