/*
 * Lets a tester move the saved progress of five kinds of events up and down. On opening, a page
 * looks up the earliest event of its kind and passes it to Setup, even if none was found. Four of
 * the pages then give a row an EventValueModifier, whose functions read and change one number in
 * the event's saved data. The chain offer and the dig also forget their goals and rewards after a
 * change and make the progress again step by step, so that the records match the new number.
 */
#include "game/events/debug/progress_event_pages.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "game/events/debug/event_value_modifier.h"
#include "game/events/dig/minigame_dig_popups.h"
#include "game/events/end_of_content/end_of_content_league.h"
#include "game/events/multiplier/multiplier_leaderboard_event.h"
#include "game/events/offers/chain_offer_event.h"
#include "game/events/picture_reveal/picture_reveal_event.h"
#include "game/world/world_scene_mono.h"
#include "kit/foundation/texts/culture_info.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "services/debug/debug_menu_service.h"

namespace events {

namespace {

const engine::Registered<ChainOfferEventDebugPage> s_chainOfferPage;
const engine::Registered<MinigameDigEventDebugPage> s_minigameDigPage;
const engine::Registered<PictureRevealEventDebugPage> s_pictureRevealPage;
const engine::Registered<MultiplierLeaderboardEventDebugPage> s_multiplierPage;
const engine::Registered<EndOfContentEventDebugPage> s_endOfContentPage;

// The local save is requested in any case; the caller decides only about the remote one.
void SaveProgress(bool remote) {
    framework::AppMono::Service<account::GameAccountService>()->RequestSaveOnActiveAccount(/*local*/ true, remote);
}

// Resets an event's goals and rewards, so that they have to be reached once more.
void ForgetGoalsAndRewards(Event& event) {
    event.GetSavedDataOfType<SavedDataCompletedGoal>().CompletedGoals.Clear();
    event.GetSavedDataOfType<SavedDataRewards>() = {};
    // The sequences restart after the records are emptied, so that they do not start from goals
    // that were completed before.
    event.Progress().RestartSequences();
}

}  // namespace

void ChainOfferEventDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    m_event = GetEarliestEvent<ChainOfferEvent>();
    // The additional lines go to the console before Setup runs. They are read from the saved data,
    // so they need an event, while Setup does without one.
    if (m_event) SetAdditionalData();
    Setup(m_event);
}

void ChainOfferEventDebugPage::SetAdditionalData() {
    const auto& saved = m_event->GetSavedDataOfType<ChainOfferEventSaveData>();
    // Spelled out by hand because fmt would print a bool in lower case. The invariant culture
    // below likewise keeps the date's form independent of the device's language.
    const auto name = [](bool value) { return value ? "True" : "False"; };
    Console().AdditionalData = fmt::format(
        "HasShownEventCompletedPopup: {}\nAutomaticPopupTimestamp: {}\nLastChanceShown: {}\n", name(saved.HasShownEventCompletedPopup),
        foundation::CultureInfo::InvariantCulture()->FormatDateTime(saved.AutomaticPopupTimestamp), name(saved.LastChanceShown));
}

void ChainOfferEventDebugPage::OnProgressMade() {
    // The count has to be read before the records are cleared below. It is capped by the number of
    // rewards: a progress of 7 with 5 rewards gives 5, so IncrementEventProgress runs five times.
    // With a progress of 0 the loop does nothing and the offer stays reset.
    const int claimed = std::min(m_event->GetCurrentProgress(), m_event->Rewards().Count());
    ForgetGoalsAndRewards(*m_event);
    m_event->GetSavedDataOfType<SavedDataCollectedItems>().CollectedItems.Clear();
    for (int i = 0; i < claimed; ++i) m_event->IncrementEventProgress();
    SaveProgress(/*remote*/ true);
    EventDebugPage::OnProgressMade();
}

void MinigameDigEventDebugPage::Describe(engine::Fields& f) {
    EventDebugPage::Describe(f);
    f("CurrentInProgressStageDebug", m_currentInProgressStageDebug)("ClosePage", &MinigameDigEventDebugPage::ClosePage);
    f("CompleteCurrentStage", &MinigameDigEventDebugPage::CompleteCurrentStage);
}

void MinigameDigEventDebugPage::OnCreated() {
    EventDebugPage::OnCreated();
    // Connected at creation rather than in OnPageOpened, which may run many times for the same
    // page.
    m_currentInProgressStageDebug->OnQuantityUpdated.Add(this, &MinigameDigEventDebugPage::OnStageProgressMade);
}

void MinigameDigEventDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    m_event = GetEarliestEvent<MinigameDigEvent>();
    Setup(m_event);
    if (!m_event) return;
    // The function captures the page and not the event, so it uses whatever m_event holds when the
    // row is changed. With a highest index of 4, stage 3 and a delta of 5 give 8, which is cut to
    // 4. The revealed covers belong to the stage that was under way, so they are cleared and the
    // new stage starts covered.
    const auto setStage = [this](int delta) {
        MinigameDigEventSaveData& saved = m_event->GetSaveData();
        EventValueModifier::ChangeWithin(saved.CompletedStages, delta, 0, m_event->MinigameDigRevealModule().MaxStageIndex());
        saved.CurrentCoversRevealed.Clear();
    };
    m_currentInProgressStageDebug->Init("Current Stage Index",
                                        std::make_unique<EventValueModifier>([this] { return m_event->GetCompletedStages(); }, setStage));
}

void MinigameDigEventDebugPage::OnProgressMade() {
    m_event->InvokeOnCurrencyChanged();
    EventDebugPage::OnProgressMade();
    SaveProgress(/*remote*/ false);
}

void MinigameDigEventDebugPage::OnStageProgressMade() {
    // Old goals, rewards and notifications go first, since the loop below builds them up again
    // from nothing. If the stage was set to 0, the loop does not run and only the reset remains.
    ForgetGoalsAndRewards(*m_event);
    m_event->GetSavedDataOfType<SavedDataNotificationInbox>() = {};
    // The stages are completed one by one, as the player would do it: a reward may wait for the one before it.
    const int completed = std::exchange(m_event->GetSaveData().CompletedStages, 0);
    for (int i = 0; i < completed; ++i) {
        // For stage 3 the count goes through 1, 2 and 3. Update follows each increase, so that the
        // progress takes in the new count before the rewards are claimed.
        ++m_event->GetSaveData().CompletedStages;
        m_event->Progress().Update();
        for (const RewardPtr& reward : m_event->Rewards()) reward->Claim();
    }
    SaveProgress(/*remote*/ false);
    // Calls the base version directly, so the currency notification of this page's own
    // OnProgressMade is not sent for a stage change.
    EventDebugPage::OnProgressMade();
}

void MinigameDigEventDebugPage::CompleteCurrentStage() {
    const auto world = world::WorldSceneMono::Instance();
    const auto top = world ? world->GetFlowStack().Top() : nullptr;
    // Only the popup on top of the flow stack counts. Without a world, or with something else on
    // top, the cast gives null and no stage is completed, but the menu closes all the same.
    if (auto* const dig = dynamic_cast<FSMinigameDigMainPopup*>(top.Get())) dig->DebugCompleteStage();
    ClosePage();
}

void MinigameDigEventDebugPage::ClosePage() { foundation::ServiceManager::Get<debug::DebugMenuService>()->CloseDebugMenu(); }

void PictureRevealEventDebugPage::Describe(engine::Fields& f) {
    EventDebugPage::Describe(f);
    f("CurrentInProgressPictureDebug", m_currentInProgressPictureDebug);
}

void PictureRevealEventDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    m_event = GetEarliestEvent<PictureRevealEvent>();
    Setup(m_event);
    if (!m_event) return;
    // The same scheme as for the dig's stages, with both ends included: at picture 0 a delta of -1
    // leaves 0. The covers are cleared even when the number does not move.
    const auto setPicture = [this](int delta) {
        PictureRevealEventSaveData& saved = m_event->GetSaveData();
        EventValueModifier::ChangeWithin(saved.CompletedPictures, delta, 0, m_event->PictureRevealModule().MaxPictureIndex());
        saved.CurrentCoversRevealed.Clear();
    };
    m_currentInProgressPictureDebug->Init(
        "Current Picture Index",
        std::make_unique<EventValueModifier>([this] { return m_event->GetSaveData().CompletedPictures; }, setPicture));
}

void PictureRevealEventDebugPage::OnProgressMade() {
    m_event->InvokeOnCurrencyChanged();
    EventDebugPage::OnProgressMade();
}

void MultiplierLeaderboardEventDebugPage::Describe(engine::Fields& f) {
    EventDebugPage::Describe(f);
    f("MultiplierDebug", m_multiplierDebug)("SyncLeaderboard", &MultiplierLeaderboardEventDebugPage::SyncLeaderboard);
}

void MultiplierLeaderboardEventDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    m_event = GetEarliestEvent<MultiplierLeaderboardEvent>();
    Setup(m_event);
    if (!m_event) return;
    // Returning a reference lets one function serve twice: the modifier reads the tier through it,
    // and setTier changes the saved number in place. Tiers run from 0 to MaxTier inclusive.
    const auto tier = [this]() -> int& { return m_event->GetSavedDataOfType<MultiplierLeaderboardEventSaveData>().MultiplierTier; };
    const auto setTier = [this, tier](int delta) { EventValueModifier::ChangeWithin(tier(), delta, 0, m_event->MaxTier()); };
    m_multiplierDebug->Init("Multiplier Tier", std::make_unique<EventValueModifier>(tier, setTier));
}

void MultiplierLeaderboardEventDebugPage::SyncLeaderboard() {
    m_event->DebugForceLocalLeaderboardSync();
    Tell("The leaderboard has the player's score.");
}

void EndOfContentEventDebugPage::Describe(engine::Fields& f) {
    EventDebugPage::Describe(f);
    f("StageIndexDebug", m_stageIndexDebug)("SeedLabel", m_seedLabel)("LevelListOutput", m_levelListOutput);
    f("SyncLeaderboard", &EndOfContentEventDebugPage::SyncLeaderboard);
}

void EndOfContentEventDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    m_event = GetEarliestEvent<EndOfContentEvent>();
    Setup(m_event);
    if (!m_event) return;
    const auto stage = [this]() -> int& { return m_event->GetSavedDataOfType<EndOfContentEventSaveData>().StageIndex; };
    // From stage 3 a delta of -5 gives -2, which is raised to 1. The service is notified after the
    // number is written, so that it finds the new stage.
    const auto setStage = [stage](int delta) {
        EventValueModifier::ChangeWithin(stage(), delta, 1, std::numeric_limits<int>::max());  // stages count from 1
        framework::AppMono::Service<account::EndOfContentService>()->NotifyStageIndexUpdate();
    };
    m_stageIndexDebug->Init("Stage Index", std::make_unique<EventValueModifier>(stage, setStage));
    // Fills the labels for this opening of the page; changing the stage index does not call it
    // again.
    ShowLevels();
}

void EndOfContentEventDebugPage::ShowLevels() {
    const auto library = m_event->EndOfContentLevelLibrary();
    // Both labels are set in either case, so without a library no seed or level list from an
    // earlier opening is left standing.
    m_seedLabel->SetText(library ? fmt::format("Seed: {}", library->Seed()) : "Event Is Not Active");
    m_levelListOutput->SetText(library ? library->GetDebugLevelOrder() : "");
}

void EndOfContentEventDebugPage::SyncLeaderboard() {
    m_event->DebugForceLocalLeaderboardSync();
    Tell("The leaderboard has the player's score.");
}

}  // namespace events
