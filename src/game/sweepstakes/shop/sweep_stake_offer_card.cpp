/*
 * Builds the shop's card for free entries and keeps its button, countdown and theme up to date.
 * The factory makes the card from a template and gives it to a controller, which listens to the
 * data manager for the offer's state and to the event provider for the theme. A refresh sets the
 * end time, and Update counts down to it until it is reached.
 */
#include "game/sweepstakes/shop/sweep_stake_offer_card.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/framework/world_scene_services.h"
#include "game/sweepstakes/promo_play_log.h"
#include "game/sweepstakes/shop/sweep_stake_shop_coordinator.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/texts/game_localisation_service.h"

namespace sweepstakes {

static const engine::Registered<SweepStakeOfferMono> s_offerCard;

void SweepStakeOfferMono::SetButtonActive(bool isActive) {
    FIPurchaseButton->SetLocalState(isActive ? framework::FlowInputState::Interactive : framework::FlowInputState::Grey);
    // The list must hold two pictures: index 0 for the active button, index 1 for the grey one.
    ButtonImage->SetSprite(ButtonImages[isActive ? 0 : 1]);
}

void SweepStakeOfferMono::Describe(engine::Fields& f) {
    ShopItemMono::Describe(f);
    f("ButtonImages", ButtonImages)("TokenImage", TokenImage)("FlavourImage", FlavourImage)("ButtonImage", ButtonImage);
    f("TitleLabel", TitleLabel)("PayoutLabel", PayoutLabel)("ButtonLabel", ButtonLabel);
    f("TimeLabel", TimeLabel)("TimeContainer", TimeContainer);
}

SweepStakeShopAmoeController::SweepStakeShopAmoeController(const SweepStakeOfferBundle& item, SweepStakeOfferMono& card,
                                                           const shop::IShopSceneServices& services)
    : ShopItemController(card),
      m_services(services),
      m_dataManager(services.sweepStakeService->SweepStakeShopItemCoordinator().SweepStakeAMOEDataManager()),
      m_card(card) {
    card.TimeLabel->SetText("?");
    card.PayoutLabel->SetText(fmt::format("X{}", item.Amount()));
    m_dataManager.SweepStakeAmoeInfoRefreshed.Add(this, &SweepStakeShopAmoeController::OnAmoeInfoRefreshed);
    // The event tells only of later refreshes, so the handler is called once by hand with what is
    // known now. The theme is treated likewise below.
    OnAmoeInfoRefreshed(m_dataManager.IsVisible(), m_dataManager.IsPurchasable(), m_dataManager.TryGetAmoeStatus());

    SweepStakesEventProvider& events = services.sweepStakeService->SweepStakesEventProvider();
    events.EventChanged.Add(this, &SweepStakeShopAmoeController::ApplyTheme);
    ApplyTheme(events.CachedCompositeEvent());
}

void SweepStakeShopAmoeController::OnAmoeInfoRefreshed(bool isVisible, bool isPurchasable,
                                                       const SweepStakeAmoeDataManager::AmoeStatus& status) {
    // The controller can still hear of a refresh when its card is gone.
    if (!m_card) return;
    // The flags give four cases. Visible and purchasable: an active button to collect. Visible but
    // used up: a grey button and the countdown. Not visible in a world scene: an active button
    // that asks to sign in. Not visible elsewhere: a grey button.
    const bool isWaiting = isVisible && !isPurchasable;
    const bool asksToSignIn = !isVisible && dynamic_cast<const world::WorldSceneServices*>(&m_services);
    // A waiting card without a status still gets an end time, so that Update writes the label. In
    // the other cases the empty value stops the countdown.
    m_endTime = isWaiting ? std::optional(status ? status->tumblingWindow.endsAt : engine::DateTime()) : std::nullopt;
    m_card->TimeContainer->SetActive(isWaiting);
    m_card->ButtonLabel->LocaliseWithKey(asksToSignIn ? "Prompt[Social_Connect]" : "Prompt[Collect]");
    m_card->SetButtonActive(isPurchasable || asksToSignIn);
    // Called at once so that the container just switched on doesn't show the old text until the
    // next update.
    Update();
}

void SweepStakeShopAmoeController::ApplyTheme(SweepStakeCompositeEvent& event) {
    const auto theme = ThemeOf(event);
    // Without a theme the card keeps the look it has.
    if (!theme || !m_card) return;
    Wear(m_card->TokenImage, theme->TryGetTokenImage());
    Wear(m_card->FlavourImage, theme->TryGetShopOfferFlavourImage());
    Wear(m_card->TitleLabel, theme->PPAMOELabel());
}

void SweepStakeShopAmoeController::Update() {
    if (!m_endTime) return;
    const engine::TimeSpan left = *m_endTime - m_services.timeProvider->UtcNow();
    // At zero the end time is cleared, but the label is still written this one last time. Later
    // calls return at the top until a refresh sets a new end, so the log line appears once for
    // each countdown.
    if (left.ticks <= 0) {
        Log(m_services.sweepStakeService->Logger(), "AMOE shop offer visual timer has reached zero");
        m_endTime.reset();
    }
    Wear(m_card->TimeLabel,
         m_services.localisationService->LocaliseTimeSpan(left, presentation::GameLocalisationService::GameTimeFormatType::Default));
}

bool SweepStakeShopAmoeController::IsPendingDestroy() const {
    const auto status = m_dataManager.TryGetAmoeStatus();
    // Used-up claims don't remove the card: with a limit of 3 and none left it stays while the
    // offer is visible, to show the countdown. A limit of 0 removes it.
    return !m_dataManager.IsVisible() || !status || status->limit < 1;
}

engine::Maybe<shop::ShopItemMono> ShopSweepStakeOfferFactory::TryCreateView(const shop::ShopItemPtr& item, engine::SceneObject& parent,
                                                                            shop::ShopItemFactoryContext) {
    const shop::TemplatePtr& original = m_shopSettingsSO.SweepStakeOfferFactorySettings.DefaultTemplate;
    // Items of other kinds give no card, so this factory can be asked about any shop item.
    if (!original || !dynamic_cast<const SweepStakeOfferBundle*>(item.get())) return {};
    // The template must contain a SweepStakeOfferMono, as the result of the search is used without
    // a check.
    SweepStakeOfferMono& card = *m_services.stage->Create(*original, &parent).Find<SweepStakeOfferMono>();
    card.FIPurchaseButton->ShopItem = item;
    card.FIPurchaseButton->Object().SetName(item->packID);
    return card;
}

std::unique_ptr<shop::ShopItemController> ShopSweepStakeOfferFactory::TryCreateController(const shop::ShopItemPtr& item,
                                                                                          engine::SceneObject& parent,
                                                                                          shop::ShopItemFactoryContext context) {
    const auto card = TryCreateView(item, parent, context);
    if (!card) return {};
    // Both casts hold because TryCreateView returns a card only for a SweepStakeOfferBundle, and
    // that card is a SweepStakeOfferMono.
    return std::make_unique<SweepStakeShopAmoeController>(dynamic_cast<const SweepStakeOfferBundle&>(*item),
                                                          dynamic_cast<SweepStakeOfferMono&>(*card), m_services);
}

}  // namespace sweepstakes
