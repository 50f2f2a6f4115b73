#include "game/world_ui/post_match/post_match_reward_feature_junction.h"

#include <memory>

#include "game/events/core/game_brisa_event_service.h"
#include "game/world_ui/post_match/match_level_reward_feature.h"
#include "game/world_ui/post_match/reward_track_progress_feature.h"
#include "rules/account/game_account_service.h"
#include "services/settings/remote_settings_service.h"

namespace world_ui {

namespace {

engine::List<events::IRewardTrackProgress*> RewardTracksOf(const world::WorldSceneServices& services) {
    engine::List<events::IRewardTrackProgress*> tracks;
    for (events::IEvent* event : services.gameBrisaEventService->GetAllEvents()) {
        if (auto* track = dynamic_cast<events::IRewardTrackProgress*>(event)) tracks.Add(track);
    }
    return tracks;
}

}  // namespace

engine::Maybe<framework::FlowState> PostMatchRewardFeatureJunction::TryCreate(world::WorldSceneServices& services) {
    account::GameAccount& account = services.accountService->Account();
    if (!account.Tags().Contains(account::GameAccountPropertyPortfolio::k_hasLandedTag)) {
        account.DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(
            account::RewardHandlingContext::k_matchLevelCompleteContext);
        return {};
    }
    auto& junction = services.life->New<PostMatchRewardFeatureJunction>(services);
    junction.RebuildFeatures();
    if (!junction.FeaturesQueued()) return {};
    return services.life->New<framework::FSFeatureJunction>(junction);
}

PostMatchRewardFeatureJunction::PostMatchRewardFeatureJunction(world::WorldSceneServices& services)
    : m_services(services),
      m_postMatchCeremonyInputBlockedLevelsProvider(services.postMatchCeremonyInputBlockedLevels, services.remoteSettingsService) {
    m_exitFeature = std::make_shared<framework::PopFlowFeature>(0);
    m_schedule.Add(
        std::make_shared<MatchLevelCompleteFlowStateFeatureSchedular>(services, m_postMatchCeremonyInputBlockedLevelsProvider, 1));
    for (events::IRewardTrackProgress* track : RewardTracksOf(services)) {
        if (!track->HasPendingProgress() && !track->HasUnclaimedRewards()) continue;
        m_schedule.Add(std::make_shared<presentation::GeneralFlowStateFeatureSchedular>(
            [&services, track] { return &services.life->New<RewardTrackProgressFlowStateFeature>(services, *track); }));
    }
}

void PostMatchRewardFeatureJunction::RebuildFeatures() {
    m_featureQueue.Clear();
    for (const auto& entry : m_schedule) {
        const auto state = entry->TryCreateFlowState();
        if (!state) continue;
        m_featureQueue.Add(std::make_shared<presentation::GeneralFlowStateFeature>(*state, entry->Priority()));
        m_featuresQueued = true;
    }
}

void PostMatchRewardFeatureJunction::OnExit() {
    for (events::IRewardTrackProgress* track : RewardTracksOf(m_services)) track->ConsumeEventDiscardNotifications();
}

}  // namespace world_ui
