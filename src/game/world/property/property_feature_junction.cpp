#include "game/world/property/property_feature_junction.h"

#include <memory>
#include <utility>

#include "game/world/property/board_complete.h"
#include "game/world/property/building_ceremony.h"
#include "game/world/property/collection_complete.h"
#include "game/world/property/duplicate_property_popup.h"
#include "game/world/property/property_tile_popup.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/flow/feature_schedule.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/deed_items.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/board/rewards/board_complete_rewards.h"
#include "rules/board/rewards/deed_rewards.h"
#include "rules/board/runtime/board_service.h"

namespace world {

namespace {

// The ceremonies' priorities; higher ones come first.
constexpr int k_duplicatePriority = 5;
constexpr int k_deedPriority = 4;
constexpr int k_buildingPriority = 2;
constexpr int k_completionPriority = 1;

}  // namespace

PropertyTileFeatureJunctionDeedCardCollection::PropertyTileFeatureJunctionDeedCardCollection(WorldSceneServices& services,
                                                                                             const board::IPropertyTileInfo& tile,
                                                                                             std::string context)
    : m_services(services), m_currentTileInfo(tile), m_context(std::move(context)) {
    m_exitFeature = std::make_shared<framework::PopFlowFeature>(0);
}

void PropertyTileFeatureJunctionDeedCardCollection::RebuildFeatures() {
    m_featureQueue.Clear();
    AddProperty(m_currentTileInfo, m_context);
}

void PropertyTileFeatureJunctionDeedCardCollection::AddProperty(const board::IPropertyTileInfo& tile, const std::string& context) {
    const account::GameAccountPropertyPortfolio& portfolio = m_services.accountService->Account().PropertyPortfolio();
    if (m_services.boardService->IsCompletionDue()) {
        QueueCompletion(tile);
    } else if (portfolio.HasPropertyAtCurrentLevel(tile.Property())) {
        AddDuplicate(tile, context);
    } else {
        AddNewDeed(tile);
    }
}

void PropertyTileFeatureJunctionDeedCardCollection::AddDuplicate(const board::IPropertyTileInfo& tile, const std::string& context) {
    const account::RewardContextProvider reason{context + "_Duplicate", {}, {}, account::CurrencyChangeReason::PropertyTileAward};
    if (!m_services.rewardHandler->TryHandleReward(std::make_shared<account::DuplicateDeedCardItem>(tile.Property(), 1), reason)) return;
    AddToFeatureQueue(m_services.life->New<FSDuplicateProperty>(m_services, tile), k_duplicatePriority);

    const board::PropertyEstateAgent& agent = m_services.boardService->PropertyEstateAgent();
    if (!m_services.accountService->Account().PropertyPortfolio().TryConsumeDuplicates(tile.Board(), agent.DuplicatesRequiredForDeed()))
        return;
    // Leaves out the deed of the tile that the token is on its way to: the player gets that on arrival.
    const int destination = m_services.boardService->AvatarModel().DestinationTileId;
    const auto isOnTheWay = [&](const board::IPropertyInfo& property) { return property.IndexOnBoard() == destination; };
    if (const auto locked = agent.TryGetRandomLockedProperty(isOnTheWay)) {
        AddProperty(*tile.Board().GetTileInfo(locked->IndexOnBoard())->As<board::IPropertyTileInfo>(),
                    account::GameAccountPropertyPortfolio::Context::k_duplicatesTargetReached);
    }
}

void PropertyTileFeatureJunctionDeedCardCollection::AddNewDeed(const board::IPropertyTileInfo& tile) {
    account::GameAccount& account = m_services.accountService->Account();
    const account::GameAccountPropertyPortfolio& portfolio = account.PropertyPortfolio();
    const board::IPropertyGroupInfo& group = tile.Property().Group();

    const auto rewards = m_services.deedCardCollectionRewardsProviderService->GetSettings().TryGetRewardsIncludingProperty(
        tile.Property(), portfolio.GetBoardLevel(tile.Board()), portfolio.GetNumberOfPropertiesOwnedForGroupAtCurrentLevel(group));
    rewards::GrantRewards(m_services, rewards, account::RewardHandlingContext::PropertyAcquiredContext);
    if (!portfolio.HasPropertyAtCurrentLevel(tile.Property())) return;
    AddToFeatureQueue(m_services.life->New<FSPropertyTile>(m_services, tile), k_deedPriority);

    const bool isBoardComplete = portfolio.HasBoardAtCurrentLevel(tile.Board());
    if (portfolio.HasPropertyGroupAtCurrentLevel(group)) {
        const FVBuilding::Config config{.ShowMrParcello = !account.Tags().Contains(FSBuilding::k_gameAccountSeenTag),
                                        .DismissCamera = !isBoardComplete || !IsOnLastLevel(tile)};
        AddToFeatureQueue(m_services.life->New<FSBuilding>(m_services, tile, config), k_buildingPriority);
    }
    if (isBoardComplete) QueueCompletion(tile);
}

bool PropertyTileFeatureJunctionDeedCardCollection::IsOnLastLevel(const board::IPropertyTileInfo& tile) const {
    return m_services.accountService->Account().PropertyPortfolio().GetBoardLevel(tile.Board()) + 1 >= tile.Board().TargetPropertyLevel();
}

// Lines up the ceremony of the finished board or collection. It is shown even if there is no prize: nothing else would ever take
// the player off a full board.
void PropertyTileFeatureJunctionDeedCardCollection::QueueCompletion(const board::IPropertyTileInfo& tile) {
    const bool isLast = IsOnLastLevel(tile);
    const auto found = m_services.boardCompleteRewardsProviderService->TryGetCompletionRewardsForCurrentBoardAndTier();
    if (!found) foundation::LogUtils::ErrorLog(isLast ? "Board complete rewards not found" : "Board set complete rewards not found", true);
    const rewards::RewardItems rewards = found.value_or(rewards::RewardItems{});
    if (isLast) {
        AddToFeatureQueue(m_services.life->New<FSBoardComplete>(m_services, rewards), k_completionPriority);
    } else {
        AddToFeatureQueue(m_services.life->New<FSCollectionComplete>(m_services, tile, rewards), k_completionPriority);
    }
}

void PropertyTileFeatureJunctionDeedCardCollection::AddToFeatureQueue(framework::FlowState& state, int priority) {
    m_featureQueue.Add(std::make_shared<presentation::GeneralFlowStateFeature>(state, priority));
}

engine::Maybe<framework::FlowState> PropertyTileFeatureJunctionFactory::TryCreate(WorldSceneServices& services,
                                                                                  const board::ITileInfo& tile,
                                                                                  const std::string& context) {
    const auto property = tile.As<board::IPropertyTileInfo>();
    if (!property) return {};
    auto& junction = services.life->New<PropertyTileFeatureJunctionDeedCardCollection>(services, *property, context);
    junction.RebuildFeatures();
    return services.life->New<FSPropertyFeatureJunction>(services, junction);
}

engine::Maybe<framework::FlowState> PropertyTileFeatureJunctionFactory::TryCreateDueCompletion(WorldSceneServices& services) {
    const board::IBoardInfo& board = *services.boardService->CurrentBoardInfo();
    return TryCreate(services, *board.GetTileInfo(board.GetPropertyGroupInfo(0)->FirstIndexOnBoard()), {});
}

}  // namespace world
