#pragma once

#include <memory>
#include <vector>

#include "kit/presentation/counters/observer_view.h"
#include "kit/presentation/currency_stream/ceremony_stream_destination.h"
#include "rules/account/facets/game_account_inventory.h"

namespace account {
class GameAccount;
class IPlayerLives;
}  // namespace account

namespace engine {
class Image;
}

namespace foundation {
template <class T>
class AccountService;
}

namespace presentation {

// A counter of the HUD. Won icons fly to its own icon.
class InventoryObserverViewMono : public ObserverViewMono<account::InventoryTypeEnum>, public CeremonyStreamDestination {
public:
    engine::SceneObject& StreamDestinationPosition() override { return *m_icon; }
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_icon;
};

// The counter of the lives, with the time until there is another one. Every part may be missing.
class LivesViewMono : public InventoryObserverViewMono {
public:
    void Show(const account::IPlayerLives& lives);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_detailLabel;
    engine::Ref<engine::Image> m_infiniteImage;  // in place of the number while lives are without end
    engine::Ref<engine::SceneObject> m_addLivesButtonContainer;
    engine::Ref<engine::SceneObject> m_freeLivesButtonContainer;
};

// Keeps a counter at the balance that the player has seen arrive.
using InventoryViewController = ObserverViewController<account::InventoryTypeEnum, std::int64_t, account::CurrencyTransactionInfo>;

class LivesViewController : public InventoryViewController {
public:
    LivesViewController(LivesViewMono& mono, account::IPlayerLives& playerLives);

private:
    void OnLivesServiceUpdated();

    const engine::Ref<LivesViewMono> m_livesViewMono;
    account::IPlayerLives& m_playerLives;
};

// A HUD's counters. They follow the active account.
class CurrencyViewBarController : public engine::Living {
public:
    using GameAccountProvider = foundation::AccountService<account::GameAccount>;

    // Makes the bar. No two of its counters may be of one type.
    CurrencyViewBarController(GameAccountProvider& gameAccountService, const engine::List<engine::Ref<InventoryObserverViewMono>>& views,
                              account::IPlayerLives& playerLives);

    // The counter on which icons of that type land; none when the bar has no such counter.
    engine::Maybe<ICeremonyStreamDestination> TryGetInventoryStreamDestination(account::InventoryTypeEnum type) const;

private:
    void OnActiveGameAccountChanged(account::GameAccount& account);

    std::vector<std::unique_ptr<InventoryViewController>> m_currencyViews;
    engine::OrderedMap<account::InventoryTypeEnum, engine::Ref<InventoryObserverViewMono>> m_currencyViewIcons;
};

}  // namespace presentation
