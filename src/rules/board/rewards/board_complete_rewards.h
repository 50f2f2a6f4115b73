#pragma once

#include "kit/foundation/account/account_service.h"
#include "rules/account/game_account_provider.h"
#include "rules/shop/shop_items.h"
#include "services/settings/game_settings_data_model.h"
#include "services/settings/iremote_settings_service.h"

namespace board {

class CurrentBoardInfoProvider;

struct BoardTierCompleteRewards {
    engine::List<shop::ShopItemPayout> Rewards;

    void Describe(engine::Fields& f);
};

// What completing each tier of each board brings.
class BoardCompleteRewardsDataModel : public settings::GameSettingsDataModel {
public:
    static constexpr const char* k_endOfContentRewardsType = "EndOfContent";

    // Lists of rewards by name, each with an entry for every tier.
    engine::OrderedMap<std::string, engine::List<BoardTierCompleteRewards>> RewardsTypes;
    engine::List<std::string> RewardsPerBoard;  // for each board, the name of its list

    std::string_view GetTargetTypeAndVersion() const override { return "kq.board-complete-rewards-model.v2"; }
    void OnPostDeserialisation() override;
    void Describe(engine::Fields& f) override;
};

// Finds what completing a tier brings, in the settings of this moment. None where the settings don't name the board or the tier.
class BoardCompleteRewardsProviderService : public framework::IService {
public:
    using Rewards = std::optional<engine::List<inventory::ItemPtr>>;

    BoardCompleteRewardsProviderService(const settings::IRemoteSettingsService& remoteSettingsService,
                                        account::GameAccountProvider& gameAccountService, const CurrentBoardInfoProvider& currentBoard)
        : m_remoteSettingsService(remoteSettingsService), m_gameAccountService(gameAccountService), m_currentBoard(currentBoard) {}

    Rewards TryGetCompletionRewardsForCurrentBoardAndTier() const;
    // The rewards for the last tier of the board in play.
    Rewards TryGetFinalCompletionRewardsForCurrentBoardAndTier() const;
    Rewards TryGetCompletionRewardsForBoardAndTier(int boardIndex, int tierIndex) const;
    Rewards TryGetEndOfContentBoardRewards() const;

private:
    const settings::IRemoteSettingsService& m_remoteSettingsService;
    account::GameAccountProvider& m_gameAccountService;
    const CurrentBoardInfoProvider& m_currentBoard;
};

}  // namespace board
