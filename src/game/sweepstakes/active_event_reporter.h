#pragma once

#include "game/sweepstakes/game_promotional_play_service.h"
#include "rules/account/game_account_provider.h"

namespace framework {
class SignalService;
}

namespace sweepstakes {

// Tells analytics what the partner said of the player's collections, each time the event is fetched for him.
class ActiveEventReporter : public engine::Living {
public:
    ActiveEventReporter(GamePromotionalPlayService& promotionalPlay, account::GameAccountProvider& accounts,
                        framework::SignalService& signals);

private:
    void OnActiveEventCompleted(promo_play::RequestResult result, const std::optional<promo_play::PromotionalPlayEvent>& event);

    GamePromotionalPlayService& m_promotionalPlay;
    account::GameAccountProvider& m_accounts;
    framework::SignalService& m_signals;
};

}  // namespace sweepstakes
