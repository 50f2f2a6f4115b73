#include "app/debug/sweep_stake_debug_page.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "kit/debug/menu_note.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/framework/services/service_manager.h"

namespace debug {

static const engine::Registered<SweepStakesCurrencyDebugItem> s_sweepStakesCurrencyItem;
static const engine::Registered<SweepStakeDebugPage> s_sweepStakePage;

static void PaintToggle(const engine::SceneObject& toggle, bool isOn) {
    toggle.Find<engine::Image>()->SetColour(isOn ? engine::Colour{0, 1, 0, 1} : engine::Colour{1, 0, 0, 1});
    toggle.FindInChildren<engine::Label>()->SetColour(isOn ? engine::Colour{0, 0, 0, 1} : engine::Colour{1, 1, 1, 1});
}

void SweepStakesCurrencyDebugItem::Init(sweepstakes::SweepStakeService& service) { m_service = service; }

void SweepStakesCurrencyDebugItem::RefreshAmountLabel() {
    const auto event = m_service->SweepStakesEventProvider().CachedCompositeEvent().TryGetPromoPlayEvent();
    if (event) m_amountLabel->SetText(std::to_string(event->EntryTokenBalance));
}

void SweepStakesCurrencyDebugItem::OnPlusPressed(int amount) {
    const std::string before = m_amountLabel->Text();
    m_service->PromotionalPlayService().AddEntryTokens(amount);
    RefreshAmountLabel();
    if (m_amountLabel->Text() == before) debug::MenuNote::Show(Object().GetStage(), "Only the simulated partner gives tickets away.");
}

void SweepStakesCurrencyDebugItem::Describe(engine::Fields& f) {
    f("AmountLabel", m_amountLabel);
    f("OnPlusPressed", &SweepStakesCurrencyDebugItem::OnPlusPressed)("OnMinusPressed", &SweepStakesCurrencyDebugItem::OnMinusPressed);
}

void SweepStakeDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    auto& service = *framework::AppMono::Service<sweepstakes::SweepStakeService>();
    m_currencyItem->Init(service);
    m_currencyItem->RefreshAmountLabel();
    PaintToggle(*m_killSwitch, service.SweepStakeAvailabilityController().Enabled());
    PaintToggle(*m_signedIn, service.SweepStakesSettingsProvider().BundledSettings().LoggedIn);
    PaintToggle(*m_terms, service.SweepStakeTermsController().Approved());
    PaintToggle(*m_skillQuestion, service.SweepStakesSettingsProvider().Settings().ForceEnableCanadianMathQuestion);
}

void SweepStakeDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("CurrencyItem", m_currencyItem)("KillSwitch", m_killSwitch)("SkillQuestion", m_skillQuestion)("SignedIn", m_signedIn)("Terms",
                                                                                                                            m_terms);
}

}  // namespace debug
