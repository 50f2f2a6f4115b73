#include "rules/account/progress/end_of_content_service.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/template.h"
#include "rules/account/rewards/match_game_rewards.h"
#include "rules/events/end_of_content_event.h"
#include "rules/match_scene/levels/level_library.h"

namespace account {

using events::EventStateCategory;
using events::IEndOfContentEvent;

namespace {

const engine::Registered<EndOfContentSettingsSO> s_endOfContentSettings;

constexpr const char* k_shouldShowEocPopupKey = "ShouldShowEocStart";
constexpr const char* k_barrierOverrideKey = "EocBarrierOverride";
constexpr const char* k_barrierNotificationsLastPromptedAtKey = "EocNotificationShownAt";

}  // namespace

void LevelBarrierSettings::DescribeSettings(engine::Fields& f) { f("EndOfContentLevelIndex", EndOfContentLevelIndex); }

void EndOfContentSettingsSO::Describe(engine::Fields& f) {
    DescribeSettings(f);
    f("EventProgressView", EventProgressView)("MatchGameRewards", MatchGameRewards);
}

void EndOfContentSettingsDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    DescribeSettings(f);
}

EndOfContentService::EndOfContentService(const match_scene::ILevelLibrary& levelLibrary, GameAccountProvider& gameAccountProvider,
                                         const EndOfContentSettingsProvider& settingsProvider, events::IGameBrisaEventService& eventService)
    : m_levelLibrary(levelLibrary),
      m_gameAccountProvider(gameAccountProvider),
      m_settingsProvider(settingsProvider),
      m_eventService(eventService) {
    m_gameAccountProvider.ActiveGameAccountChanged.Add(this, &EndOfContentService::UpdateGameAccount);
    m_eventService.OnSaveDataChanged.Add(this, &EndOfContentService::NotifyEocStateChange);
    m_eventService.OnRefreshedEvents.Add(this, &EndOfContentService::OnEventServiceRefreshedEvents);
    if (const auto account = m_gameAccountProvider.ActiveAccount()) UpdateGameAccount(*account);
}

void EndOfContentService::UpdateGameAccount(GameAccount& account) {
    account.MatchGameProgress().LevelIndexChangedEvent.Add(this, &EndOfContentService::OnLevelIndexChanged);
    m_barrierDebugOverride = std::max(account.Ints().GetValueOrDefault(k_barrierOverrideKey), 0);
}

std::optional<int> EndOfContentService::TryGetEndOfContentBarrierLevel() const {
    const std::optional<int> levelCount = m_levelLibrary.TryGetLevelCount();
    if (!levelCount) return std::nullopt;
    const int barrier = m_barrierDebugOverride > 0 ? m_barrierDebugOverride : m_settingsProvider.GetSettings().EndOfContentLevelIndex;
    return barrier < 1 || barrier > *levelCount ? *levelCount : barrier;
}

bool EndOfContentService::IsInEndOfContent() const {
    if (!m_gameAccountProvider.ActiveAccount()) return false;
    const std::optional<int> barrier = TryGetEndOfContentBarrierLevel();
    return barrier && *barrier < Account().MatchGameProgress().GetLevelIndex();
}

bool EndOfContentService::IsEventOnItsWay() const { return !m_eventService.HasCalendar() && Account().Board().EndOfContentBoardActive(); }

const char* EndOfContentService::KeyOfNoLevels() const {
    const bool isNextAnnounced = std::ranges::any_of(m_eventService.GetAllEvents(), [](const events::IEvent* event) {
        const auto* const league = dynamic_cast<const IEndOfContentEvent*>(event);
        return league && league->StateCategory() == EventStateCategory::Loading && !league->IsEndTimeReached();
    });
    return isNextAnnounced ? "Info[LeagueComing]" : "Info[LevelsCompleted]";
}

template <class... Categories>
engine::Maybe<IEndOfContentEvent> EndOfContentService::TryGetEventIn(Categories... categories) const {
    const auto event = m_eventService.GetEarliestEndOfContentEvent();
    return event && ((event->StateCategory() == categories) || ...) ? event : nullptr;
}

engine::Maybe<IEndOfContentEvent> EndOfContentService::TryGetPlayerParticipatingEndOfContentEvent() const {
    const auto event = m_eventService.GetEarliestEndOfContentEvent();
    return event && event->StateCategory() != EventStateCategory::Terminated && event->PlayerParticipating() ? event : nullptr;
}

engine::Maybe<IEndOfContentEvent> EndOfContentService::TryGetActiveEndOfContentEvent() const {
    return TryGetEventIn(EventStateCategory::Active);
}

engine::Maybe<IEndOfContentEvent> EndOfContentService::TryGetActiveOrEndingEndOfContentEvent() const {
    return TryGetEventIn(EventStateCategory::Active, EventStateCategory::Ending);
}

engine::Maybe<IEndOfContentEvent> EndOfContentService::TryGetPlayableEvent() const {
    const auto event = TryGetActiveEndOfContentEvent();
    return event && event->PlayerParticipating() && !event->IsEndTimeReached() ? event : nullptr;
}

bool EndOfContentService::IsInEndOfContentButNoActiveEndOfContentEvent() const {
    if (!IsInEndOfContent() || IsEventOnItsWay()) return false;
    const auto event = TryGetActiveOrEndingEndOfContentEvent();
    return !event || (event->IsEndTimeReached() && !event->IsTimeForNext());
}

// The stage that the player comes to next. When his event is over, that is the first stage of the next one.
int EndOfContentService::GetStageIndex() const {
    const auto event = TryGetPlayerParticipatingEndOfContentEvent();
    return event && event->StateCategory() != EventStateCategory::Ending ? event->GetStageIndex() : 1;
}

// Lets the popup be shown when a win takes the player past the barrier.
void EndOfContentService::OnLevelIndexChanged(int levelIndex) {
    if (levelIndex == EndOfContentBarrierLevel() + 1) SetShouldShowEndOfContentPopup(true);
}

void EndOfContentService::NotifyEocStateChange() {
    const auto event = m_eventService.GetEarliestEndOfContentEvent();
    if (event && event->StateCategory() > EventStateCategory::Loading) OnEndOfContentStageChange();
}

bool EndOfContentService::GetShouldShowEndOfContentPopup() const { return Account().Bools().GetValueOrDefault(k_shouldShowEocPopupKey); }

void EndOfContentService::SetShouldShowEndOfContentPopup(bool shouldShow) { Account().Bools().Set(k_shouldShowEocPopupKey, shouldShow); }

bool EndOfContentService::CanShowEndOfContentNotification() const {
    return IsInEndOfContent() &&
           EndOfContentBarrierLevel() != Account().Ints().TryGetValue(k_barrierNotificationsLastPromptedAtKey).value_or(-1);
}

void EndOfContentService::MarkEndOfContentNotificationShown() {
    Account().Ints().Set(k_barrierNotificationsLastPromptedAtKey, EndOfContentBarrierLevel());
}

std::optional<LevelLossInformation> EndOfContentService::GetLevelLossInformation(const match_scene::LevelParameters&,
                                                                                 const IEventProgressTracker& eventProgress) {
    const auto event = TryGetPlayableEvent();
    if (!event) return std::nullopt;
    return LevelLossInformation{event->LoseLabel(), m_settingsProvider.BundledSettings().EventProgressView,
                                LevelLossInformation::Showing(event->GetCurrentLevelProgress(eventProgress.CollectedItems()))};
}

void EndOfContentService::SetLevelBarrierDebugOverride(int level) {
    m_barrierDebugOverride = level;
    if (GetPersistentLevelBarrierState()) Account().Ints().Set(k_barrierOverrideKey, level);
    EndOfContentBarrierLevelChangedEvent(level);
}

void EndOfContentService::TogglePersistentLevelBarrierDebug(bool isEnabled) {
    if (!isEnabled) {
        Account().Ints().TryRemove(k_barrierOverrideKey);
        return;
    }
    if (m_barrierDebugOverride < 1) m_barrierDebugOverride = m_settingsProvider.GetSettings().EndOfContentLevelIndex;
    Account().Ints().Set(k_barrierOverrideKey, m_barrierDebugOverride);
}

bool EndOfContentService::GetPersistentLevelBarrierState() const { return Account().Ints().TryGetValue(k_barrierOverrideKey).has_value(); }

}  // namespace account
