/*
 * Shows a leaderboard as rows in a scrolling list, with two copies of the player's row that stand
 * in at the top or bottom edge while the real one is scrolled out. Initialise must run before the
 * first scores, since BuildRows uses its services. DisplayLeaderboardScores resets the scroll
 * position, while UpdateLeaderboardScores leaves it and rebuilds just on a change. Which copy
 * shows is decided on scrolling, and by OnUpdate in a later frame than the build.
 */
#include "game/events/leaderboards/event_leaderboard_view.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "game/events/ui/multi_reward_display.h"
#include "kit/content/tree/cask.h"
#include "kit/foundation/json.h"
#include "rules/social/avatar_provider_service.h"
#include "rules/social/image_downloader.h"
#include "rules/social/player_profile_service.h"
#include "services/events/leaderboards/leaderboard_rewards_module.h"

namespace events {

using social::ProfileAvatarUtils;

static const engine::Registered<LeaderboardEntryView> s_leaderboardEntryView;
static const engine::Registered<EventLeaderboardComponent> s_eventLeaderboardComponent;

void LeaderboardEntryView::RankBackground::Describe(engine::Fields& f) { f("Root", Root)("RankLabel", RankLabel); }

void LeaderboardEntryView::Describe(engine::Fields& f) {
    f("CanvasGroup", m_canvasGroup)("RankLabel", m_rankLabel)("NameLabel", m_nameLabel)("ScoreLabel", m_scoreLabel);
    f("ClaimableLeaderboardRewardDisplay", m_claimableLeaderboardRewardDisplay)("AvatarImage", m_avatarImage);
    f("MedalRankBackgrounds", m_medalRankBackgrounds);
}

void LeaderboardEntryView::SetupLeaderboardEntry(const ILeaderboardRewardProvider& rewards, const leaderboards::ScoreModel& score,
                                                 const Player& player, social::IImageDownloader& imageDownloader) {
    m_scoreLabel->SetText(std::to_string(score.rankedScore));
    const RewardPtr reward = rewards.TryGetRewardForRank(score.rank);
    m_claimableLeaderboardRewardDisplay->SetVisibility(reward != nullptr);
    if (reward) m_claimableLeaderboardRewardDisplay->SetRewardToDisplay(*reward, score.rank, {MultiRewardDisplay::DisplayType::Pouch});
    DisplayRank(score.rank, reward != nullptr);

    m_nameLabel->SetRichText(false);  // no markup in a name that another player has written
    m_nameLabel->SetText(player.name);
    m_avatarImage->SetSprite(player.avatar);
    // The overlays are set up again at each rebuild, so the scale of an earlier social picture may
    // still be there.
    m_avatarImage->Object().SetLocalScale(glm::vec3(1));
    // Stored even when empty, so that a download still running for an earlier player no longer
    // matches and is dropped.
    m_socialPictureUrl = player.socialPictureUrl;
    if (!m_socialPictureUrl.empty()) FetchSocialPicture(m_socialPictureUrl, imageDownloader);
}

// With three backgrounds, rank 2 with a reward lights the one at index 1. Rank 4, or rank 2
// without a reward, gets the plain label.
void LeaderboardEntryView::DisplayRank(int rank, bool hasReward) {
    const bool hasMedal = hasReward && rank >= 1 && rank <= m_medalRankBackgrounds.Count();
    for (int i = 0; i < m_medalRankBackgrounds.Count(); ++i) m_medalRankBackgrounds[i].Root->SetActive(hasMedal && i == rank - 1);
    m_rankLabel->Object().SetActive(!hasMedal);
    (hasMedal ? m_medalRankBackgrounds[rank - 1].RankLabel : m_rankLabel)->SetText(std::to_string(rank));
}

// The url is taken by value because the caller passes m_socialPictureUrl itself: through a
// reference, the comparison after the wait would always find them equal.
engine::Task<> LeaderboardEntryView::FetchSocialPicture(std::string url, social::IImageDownloader& imageDownloader) {
    auto picture = co_await imageDownloader.RequestSprite(url);
    if (!picture || url != m_socialPictureUrl) co_return;
    m_avatarImage->SetSprite(std::move(picture));
    m_avatarImage->Object().SetLocalScale(glm::vec3(ProfileAvatarUtils::k_socialAvatarScale));
}

// Works by alpha, so a hidden row stays active, keeps its place in the list and can still be
// measured. Raycasts go off too, or an unseen overlay would catch touches.
void LeaderboardEntryView::SetVisibility(bool isVisible) {
    m_canvasGroup->SetAlpha(isVisible ? 1 : 0);
    m_canvasGroup->SetBlocksRaycasts(isVisible);
}

bool LeaderboardEntryView::IsVisible() const { return m_canvasGroup->Alpha() > 0; }

EventLeaderboardComponent::EventLeaderboardComponent() = default;
EventLeaderboardComponent::~EventLeaderboardComponent() = default;

void EventLeaderboardComponent::Describe(engine::Fields& f) {
    f("EntryTemplate", m_entryTemplate)("PlayerEntryTemplate", m_playerEntryTemplate)("LeaderboardEntriesRoot", m_leaderboardEntriesRoot);
    f("ScrollRect", m_scrollRect)("PlayerOverlayTop", m_playerOverlayTop)("PlayerOverlayBottom", m_playerOverlayBottom);
}

void EventLeaderboardComponent::OnCreated() { m_scrollRect->Scrolled().Add(this, &EventLeaderboardComponent::UpdateOverlayVisibilities); }

void EventLeaderboardComponent::Initialise(content::ContentAbstractionSystem& cas, const presentation::GameLocalisationService& texts,
                                           const social::PlayerProfileService& playerProfileService,
                                           social::IImageDownloader& imageDownloaderService) {
    m_cask = std::make_unique<content::CASK>(cas);
    m_texts = texts;
    m_playerProfileService = playerProfileService;
    m_imageDownloaderService = imageDownloaderService;
}

social::BrisaProfile EventLeaderboardComponent::GetBrisaProfileForScoreModel(const leaderboards::ScoreModel& score) const {
    return score.currentPlayer ? m_playerProfileService->BrisaProfile() : ReadProfile(score);
}

// A missing or unreadable profile gives an empty one, so that one bad entry doesn't stop the whole
// board.
social::BrisaProfile EventLeaderboardComponent::ReadProfile(const leaderboards::ScoreModel& score) {
    if (!score.playerProfile) return {};
    try {
        return foundation::Json::Deserialize<social::BrisaProfile>(*score.playerProfile);
    } catch (const engine::DataError&) {
        return {};
    }
}

std::shared_ptr<engine::Sprite> EventLeaderboardComponent::GetSpriteForUser(const social::BrisaProfile& profile) {
    return m_cask->LoadAsset<engine::Sprite>(social::AvatarProviderService::ChosenPicturePath(profile.AvatarName, m_cask->CAS()));
}

void EventLeaderboardComponent::DisplayLeaderboardScores(const LeaderboardScores& scores, const ILeaderboardRewardProvider& rewards) {
    // Hidden here because UpdateOverlayVisibilities waits for a later frame, and does nothing if
    // the player has no row.
    m_playerOverlayTop->SetVisibility(false);
    m_playerOverlayBottom->SetVisibility(false);
    m_scrollRect->StopMovement();
    m_scrollRect->SetVerticalPosition(1);
    BuildRows(scores, rewards);
}

bool EventLeaderboardComponent::UpdateLeaderboardScores(const LeaderboardScores& scores, const ILeaderboardRewardProvider& rewards) {
    constexpr auto model = &LeaderboardScore::scoreModel;
    // Order counts, but the value beside a score model doesn't: a change in that alone causes no
    // rebuild.
    if (std::ranges::equal(scores, m_shownScores, {}, model, model)) return false;
    BuildRows(scores, rewards);
    return true;
}

void EventLeaderboardComponent::BuildRows(const LeaderboardScores& scores, const ILeaderboardRewardProvider& rewards) {
    // Walks a copy of the list, since destroying a row changes the children.
    for (engine::SceneObject* row : engine::List(m_leaderboardEntriesRoot->Children())) row->DestroyNow();
    m_shownScores = scores;
    for (const auto& [score, value] : scores) {
        const social::BrisaProfile profile = GetBrisaProfileForScoreModel(score);
        // For another avatar the url stays empty, which keeps the row from starting a download.
        const bool usesSocialPicture = profile.AvatarName == ProfileAvatarUtils::k_socialAvatarName;
        const LeaderboardEntryView::Player player{profile.GetDisplayName(*m_texts), GetSpriteForUser(profile),
                                                  usesSocialPicture ? profile.SocialPictureUrl.value_or("") : ""};
        const engine::Template& original = score.currentPlayer ? *m_playerEntryTemplate : *m_entryTemplate;
        const auto row = Object().GetStage().Create(original, m_leaderboardEntriesRoot.Get()).Find<LeaderboardEntryView>();
        row->SetupLeaderboardEntry(rewards, score, player, *m_imageDownloaderService);
        if (!score.currentPlayer) continue;
        m_playerEntryInLeaderboard = *row;
        m_playerOverlayBottom->SetupLeaderboardEntry(rewards, score, player, *m_imageDownloaderService);
        m_playerOverlayTop->SetupLeaderboardEntry(rewards, score, player, *m_imageDownloaderService);
    }
    m_builtInFrame = GetEngine().Time().Frame();
}

void EventLeaderboardComponent::OnUpdate() {
    // New rows have no final position in the frame that made them. Built in frame 10, they are
    // measured in frame 11 at the earliest.
    if (!m_builtInFrame || *m_builtInFrame == GetEngine().Time().Frame()) return;
    // Cleared before the call, which would otherwise return at once.
    m_builtInFrame.reset();
    UpdateOverlayVisibilities({});
}

void EventLeaderboardComponent::UpdateOverlayVisibilities(glm::vec2) {
    if (!m_playerEntryInLeaderboard || m_builtInFrame) return;
    const engine::SceneObject& row = m_playerEntryInLeaderboard->Object();
    // Distance from the view's top down to the row. In a view 600 high with rows of 100, a row at
    // -650 gives 650 unscrolled, and 650 + 50 > 600 means below. Scrolled by 620 it gives 30, less
    // than 50, so above. A partly cut row thus counts as out.
    const float belowTop = -(m_leaderboardEntriesRoot->Placement().anchoredPosition.y + row.LocalPosition().y);
    const float half = row.LocalRect().Size().y / 2;
    const bool isBelow = m_scrollRect->IsEnabled() && belowTop + half > Object().LocalRect().Size().y;
    // Excluding isBelow keeps both overlays from showing at once in a view lower than a row. With
    // scrolling disabled, the real row stays visible.
    const bool isAbove = m_scrollRect->IsEnabled() && !isBelow && belowTop < half;
    m_playerEntryInLeaderboard->SetVisibility(!isBelow && !isAbove);
    m_playerOverlayBottom->SetVisibility(isBelow);
    m_playerOverlayTop->SetVisibility(isAbove);
}

}  // namespace events
