#include "game/analytics/live_event_figures.h"

#include "engine/data/value.h"
#include "game/account/progress/level_loss_information.h"
#include "game/analytics/match_game_signals.h"
#include "game/events/board_collection/board_collection_event.h"
#include "game/events/dig/minigame_dig_event.h"
#include "game/events/game_brisa_event_service.h"
#include "game/events/picture_reveal/picture_reveal_event.h"
#include "game/events/reward_track/reward_track_event.h"
#include "game/match_scene/levels/level_parameters.h"

namespace analytics {

void AddLiveEventEarnings(Properties& parameters, const LevelAccountSignal& level) {
    const events::GameBrisaEventService& service = level.EventService;
    const match_scene::LevelDifficultyEnum difficulty = level.LevelParameters.difficulty;
    const auto pictures = service.GetEarliestEventByType<events::PictureRevealEvent>();
    parameters.Set("picture_event_trophies", pictures ? pictures->GetCurrencyForLevelDifficultyAndDoubleIfNecessary(difficulty) : 0);
    if (const auto dig = service.GetEarliestEventByType<events::MinigameDigEvent>()) {
        parameters.Set("minigame_tokens", dig->GetCurrencyForLevelDifficulty(difficulty));
    }
}

std::optional<TournamentStanding> FinalStanding(const std::string& eventName, const events::GameBrisaEventService&) {
    for (const char* uncontested :
         {"MinigameDigEvent", "RewardTrackEvent", "PictureRevealEvent", "ChainOfferEvent", "SweepStakesCardPicker", "BoardCollectionEvent",
          "CompetitiveBurstEvent", "MultiplierLeaderboardEvent", "EndOfContentEvent"}) {
        if (eventName == uncontested) return TournamentStanding();
    }
    return std::nullopt;
}

// Each writer is given the active event of its kind, or none. Tiers are counted from 1.
namespace {

// Goal and objective are the other way round than in the board collection; the reports know.
void WriteRewardTrack(Properties& p, const events::RewardTrackEvent* event) {
    p.Set("reward_track_event_active", event != nullptr);
    p.Set("reward_track_event_current_tier", event ? event->GoalIndexForNextClaimableReward() + 1 : 0);
    p.Set("reward_track_event_max_tier", event ? event->GrandPrizeGoalIndex() + 1 : 0);
    p.Set("reward_track_event_tier_goal", event ? event->GetObjectiveType() : PropertyValue());
    p.Set("reward_track_event_tier_objective", event ? event->NextGoalRequirement() : 0);
    p.Set("reward_track_event_tier_progress", event ? event->CurrentGoalProgress() : 0);
}

void WriteBoardCollection(Properties& p, const events::BoardCollectionEvent* event) {
    int tier = 0, begin = 0, end = 0;
    const int progress = event ? event->GetTotalProgress() : 0;
    if (event) {
        for (const auto& reward : event->ProgressRewardsModule().ProgressRewards()) {
            ++tier;
            begin = std::exchange(end, reward.Target);
            if (end > progress) break;
        }
    }
    p.Set("board_collection_event_active", event != nullptr);
    p.Set("board_collection_event_current_tier", tier);
    p.Set("board_collection_event_max_tier", event ? event->ProgressRewardsModule().GrandPrizeGoalIndex() + 1 : 0);
    p.Set("board_collection_event_tier_objective", event ? event->GetObjectiveType() : PropertyValue());
    p.Set("board_collection_event_tier_progress", progress - begin);
    p.Set("board_collection_event_tier_goal", end - begin);
}

void WritePictures(Properties& p, const events::PictureRevealEvent* event) {
    const events::PictureRevealModule* const pictures = event ? &event->PictureRevealModule() : nullptr;
    p.Set("picture_event_active", event != nullptr);
    p.Set("picture_event_current_tier", event ? std::min(pictures->CurrentPictureIndex() + 1, pictures->MaxPictureIndex()) : 0);
    p.Set("picture_event_max_tier", event ? pictures->MaxPictureIndex() : 0);
    p.Set("picture_event_tier_objective", event ? pictures->GoalForCurrentImage() : 0);
    p.Set("picture_event_tier_progress", event ? pictures->ProgressInCurrentImage() : 0);
    p.Set("picture_event_current_trophies", event ? event->GetEventCurrency() : 0);
    p.Set("picture_event_trophies_spent", event ? pictures->TotalCurrencySpent() : 0);
}

void WriteDig(Properties& p, const events::MinigameDigEvent* event) {
    p.Set("minigame_dig_active", event != nullptr);
    p.Set("minigame_event_current_tier", event ? event->GetCompletedStages() + 1 : 0);
    p.Set("minigame_event_max_tier", event ? event->GetNumStages() : 0);
    p.Set("minigame_event_current_tokens", event ? event->GetEventCurrency() : 0);
    p.Set("minigame_event_tokens_spent", event ? event->GetEventCurrencySpent() : 0);
    p.Set("minigame_event_tier_goal", event ? event->GetGoalForCurrentStage() : 0);
    p.Set("minigame_event_tier_progress", event ? event->GetProgressForCurrentStage() : 0);
}

// Of exactly that class; the later of two.
template <class Kind>
const Kind* ActiveOne(const events::EventService::Events& active) {
    const Kind* found = nullptr;
    for (const auto& [id, held] : active) {
        if (const events::Event& event = *held; typeid(event) == typeid(Kind)) found = static_cast<const Kind*>(&event);
    }
    return found;
}

}  // namespace

void WriteLiveEventProperties(Properties& properties, const events::GameBrisaEventService& eventService, account::GameAccount&) {
    const events::EventService::Events active = eventService.BrisaEventService().GetActiveEvents();
    WriteRewardTrack(properties, ActiveOne<events::RewardTrackEvent>(active));
    WriteBoardCollection(properties, ActiveOne<events::BoardCollectionEvent>(active));
    WritePictures(properties, ActiveOne<events::PictureRevealEvent>(active));
    WriteDig(properties, ActiveOne<events::MinigameDigEvent>(active));

    std::vector<std::string> kinds;
    for (const auto& [id, held] : active) {
        const events::Event& event = *held;
        kinds.emplace_back(engine::SimpleTypeName(typeid(event)));
    }
    if (!kinds.empty()) properties.Set("event_identifier_list", engine::Join(kinds, ", "));
}

}  // namespace analytics
