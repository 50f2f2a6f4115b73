#include "game/presentation/counters/currency_views.h"

#include "engine/animation/clip_player.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/game_account.h"
#include "rules/account/lives/player_lives.h"

namespace presentation {

namespace {

const engine::Registered<InventoryObserverViewMono> s_inventoryView;
const engine::Registered<LivesViewMono> s_livesView;

}  // namespace

void InventoryObserverViewMono::Describe(engine::Fields& f) {
    ObserverViewMono::Describe(f);
    f("Icon", m_icon)("StreamTweenLandedAnimator", m_streamTweenLandedAnimator);
}

void LivesViewMono::Describe(engine::Fields& f) {
    InventoryObserverViewMono::Describe(f);
    f("DetailLabel", m_detailLabel)("InfiniteImage", m_infiniteImage);
    f("AddLivesButtonContainer", m_addLivesButtonContainer)("FreeLivesButtonContainer", m_freeLivesButtonContainer);
}

void LivesViewMono::Show(const account::IPlayerLives& lives) {
    const bool isInfinite = lives.IsInfiniteLivesActive();
    if (m_label && m_infiniteImage) {
        m_label->SetEnabled(!isInfinite);
        m_infiniteImage->SetEnabled(isInfinite);
    }
    if (m_detailLabel) {
        std::string time = lives.GetTimeString();
        if (time != m_detailLabel->Text()) m_detailLabel->SetText(std::move(time));
    }
    if (m_addLivesButtonContainer) m_addLivesButtonContainer->SetActive(lives.CanUseMoreLives());
    if (m_freeLivesButtonContainer) m_freeLivesButtonContainer->SetActive(lives.FreeLivesAvailable());
}

LivesViewController::LivesViewController(LivesViewMono& mono, account::IPlayerLives& playerLives)
    : InventoryViewController(mono), m_livesViewMono(mono), m_playerLives(playerLives) {
    m_playerLives.OnUpdatedEvent.Add(this, &LivesViewController::OnLivesServiceUpdated);
}

void LivesViewController::OnLivesServiceUpdated() {
    // While the last lives fly in, the text waits with the number: it would say "Full" beside a 2.
    const bool isFullTooSoon = m_playerLives.LivesFull() && CurrentValue() < m_playerLives.GetNumLives();
    if (m_livesViewMono && !isFullTooSoon) m_livesViewMono->Show(m_playerLives);
}

CurrencyViewBarController::CurrencyViewBarController(GameAccountProvider& gameAccountService,
                                                     const engine::List<engine::Ref<InventoryObserverViewMono>>& views,
                                                     account::IPlayerLives& playerLives) {
    for (const auto& view : views) {
        if (!m_currencyViewIcons.TryAdd(view->Key(), view)) {
            foundation::LogUtils::ErrorLog("Two counters are of the type " + std::string(engine::EnumName(view->Key())));
        }
        if (auto* lives = dynamic_cast<LivesViewMono*>(view.Get())) {
            m_currencyViews.push_back(std::make_unique<LivesViewController>(*lives, playerLives));
        } else {
            m_currencyViews.push_back(std::make_unique<InventoryViewController>(*view));
        }
    }
    gameAccountService.ActiveGameAccountChanged.Add(this, &CurrencyViewBarController::OnActiveGameAccountChanged);
    if (const auto account = gameAccountService.ActiveAccount()) OnActiveGameAccountChanged(*account);
}

void CurrencyViewBarController::OnActiveGameAccountChanged(account::GameAccount& account) {
    for (const auto& view : m_currencyViews) view->SetObservable(account.DeferredInventory());
}

engine::Maybe<ICeremonyStreamDestination> CurrencyViewBarController::TryGetInventoryStreamDestination(
    account::InventoryTypeEnum type) const {
    const auto* view = m_currencyViewIcons.Find(type);
    return view ? view->Get() : nullptr;
}

}  // namespace presentation
