#include "game/sweepstakes/popups/sweep_stakes_popup.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "game/compliance/gdpr_service.h"
#include "game/sweepstakes/promo_play_log.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/hyperlink_text_button.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account.h"
#include "rules/account/game_account_service.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"
#include "services/settings/connectivity_service.h"

namespace sweepstakes {

glm::vec4 BorderOf(const engine::Ref<engine::Image>& image) {
    return image && image->GetSprite() ? image->GetSprite()->Border() : glm::vec4(0);
}

void FMSweepStakesPopup::ApplyFrame(const SweepStakeEventComponentProxy& theme) {
    Wear(PopupBaseImage, theme.TryGetPopupBaseImage(BorderOf(PopupBaseImage)));
    Wear(TitleBannerImage, theme.TryGetTitleBannerImage());
    Wear(CloseButtonImage, theme.TryGetCloseButtonImage());
    for (const auto& inset : ButtonBaseInsetImages) Wear(inset, theme.TryGetButtonBaseInsetImage(BorderOf(inset)));
    if (SweepStakesPopupPanelImage)
        Wear(SweepStakesPopupPanelImage, theme.TryGetSweepStakesPopupPanelImage(BorderOf(SweepStakesPopupPanelImage)));
}

void FMSweepStakesPopup::Describe(engine::Fields& f) {
    FMShopScreen::Describe(f);
    f("PopupBaseImage", PopupBaseImage)("TitleBannerImage", TitleBannerImage)("CloseButtonImage", CloseButtonImage);
    f("ButtonBaseInsetImages", ButtonBaseInsetImages)("SweepStakesPopupPanelImage", SweepStakesPopupPanelImage);
    f("FlavourImage", FlavourImage)("TitleText", TitleText);
}

std::unique_ptr<framework::FlowView> FMSweepStakesPopup::CreateFlowView() { return std::make_unique<FVSweepStakesPopup>(*this); }

engine::Maybe<SweepStakeCompositeEvent> FVSweepStakesPopup::EventToShow() const {
    return Sweepstakes().SweepStakesEventProvider().TryGetActiveCachedCompositeEvent();
}

void FVSweepStakesPopup::OnEventChanged(SweepStakeCompositeEvent& event) {
    if (const auto theme = ThemeOf(event)) {
        ApplyTheme(*theme);
    } else {
        LogWarning(Sweepstakes().Logger(), "couldn't get {} at {}",
                   event.TryGetGMCEvent() ? "component proxy from GMC event" : "GMC event from composite event",
                   m_popupMono.GetEngine().Time().Frame());
    }
}

void FVSweepStakesPopup::StateEntry_Presenting() {
    FVAnimatedArbitratedUI::StateEntry_Presenting();
    Sweepstakes().SweepStakesEventProvider().EventChanged.Add(this, &FVSweepStakesPopup::OnEventChanged);
    if (const auto event = EventToShow()) OnEventChanged(*event);
}

void FVSweepStakesPopup::StateEntry_Dismissing() {
    Sweepstakes().SweepStakesEventProvider().EventChanged.Remove(this, &FVSweepStakesPopup::OnEventChanged);
    FVAnimatedArbitratedUI::StateEntry_Dismissing();
}

SweepStakeService& FVSweepStakesPopup::Sweepstakes() const { return *m_services->sweepStakeService; }

engine::DateTime FVSweepStakesPopup::Now() const { return m_services->timeProvider->UtcNow(); }

std::string FVSweepStakesPopup::TextOf(std::string_view key) const { return m_services->localisationService->GetLocalisedTextFromKey(key); }

std::string FVSweepStakesPopup::TimeUntil(engine::DateTime time) const {
    return m_services->localisationService->LocaliseTimeSpan(time - Now(), foundation::TimeLocalisationManager::TimeFormatType::Default);
}

std::string FVSweepStakesPopup::ShortTimeUntil(engine::DateTime time) const {
    return m_services->localisationService->LocaliseTimeSpan(time - Now(),
                                                             foundation::TimeLocalisationManager::TimeFormatType::ShortVariable);
}

SweepStakeService& FSSweepStakesBase::Sweepstakes() const { return *m_services.sweepStakeService; }

SweepStakesAccountData& FSSweepStakesBase::AccountData() const {
    return m_services.accountService->Account().Facet<sweepstakes::SweepStakesAccountData>();
}

engine::DateTime FSSweepStakesBase::Now() const { return m_services.timeProvider->UtcNow(); }

bool FSSweepStakesBase::IsOver(std::optional<engine::DateTime> time) const {
    return time <= Now() && !Sweepstakes().SweepStakesEventProvider().IsRefreshActive();
}

bool FSSweepStakesBase::IsEventOver() const {
    SweepStakesEventProvider& provider = Sweepstakes().SweepStakesEventProvider();
    if (provider.IsRefreshActive()) return !provider.CachedCompositeEvent().IsEventValid();
    const auto event = provider.TryGetActiveCachedCompositeEvent();
    return !event || event->TryGetEndTime() <= Now();
}

bool FSSweepStakesBase::IsOnline() const { return m_services.connectivityService->ConnectivityService().ConnectionStatus(); }

void FSSweepStakesBase::Queue(std::string message) { ReceiveMessage(std::make_shared<framework::StringFlowMessage>(std::move(message))); }

void FSSweepStakesBase::ReportInteraction(analytics::EventInteractionContext context, std::string outcome) const {
    m_services.signalProvider->Fire(
        analytics::EventInteractionSignal{context, analytics::GameEventType::SweepStakeEvent, 0, 0, std::move(outcome)});
}

bool FSSweepStakesBase::FollowLink(const IFlowMessage& message, std::initializer_list<std::string_view> linkIds) const {
    const auto* const link = dynamic_cast<const framework::FIHyperlinkTextButtonMessage*>(&message);
    if (!link || std::ranges::count(linkIds, link->LinkID()) == 0) return link != nullptr;
    if (const auto document = Sweepstakes().SweepStakeTermsController().CachedLeadDocument()) {
        OpenPage(document->documentUrl);
    } else {
        LogWarning(Sweepstakes().Logger(), "main document is null; no URL available");
    }
    return true;
}

void FSSweepStakesBase::OpenPage(const std::string& url) const { m_services.gdprService->OpenUrl(url); }

}  // namespace sweepstakes
