#pragma once

#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "rules/social/brisa_profile.h"
#include "services/events/leaderboards/leaderboard_task_runners.h"

namespace content {
class CASK;
class ContentAbstractionSystem;
}  // namespace content

namespace engine {
class CanvasGroup;
class Image;
class Label;
class ScrollView;
class Sprite;
class Template;
}  // namespace engine

namespace presentation {
class GameLocalisationService;
}

namespace social {
class IImageDownloader;
class PlayerProfileService;
}  // namespace social

namespace events {

class ILeaderboardRewardProvider;
class MultiRewardDisplay;

// One player on a leaderboard: rank, face, name, the reward of that place and the score.
class LeaderboardEntryView : public engine::Component {
public:
    struct Player {
        std::string name;
        std::shared_ptr<engine::Sprite> avatar;
        std::string socialPictureUrl;  // the picture that replaces the avatar once it is downloaded; may be empty
    };

    void SetupLeaderboardEntry(const ILeaderboardRewardProvider& rewards, const leaderboards::ScoreModel& score, const Player& player,
                               social::IImageDownloader& imageDownloader);
    void SetVisibility(bool isVisible);
    bool IsVisible() const;

    void Describe(engine::Fields& f) override;

private:
    struct RankBackground {
        engine::Ref<engine::SceneObject> Root;
        engine::Ref<engine::Label> RankLabel;

        void Describe(engine::Fields& f);
    };

    // Shows the rank, on a medal if it is one of the first and has a reward.
    void DisplayRank(int rank, bool hasReward);
    engine::Task<> FetchSocialPicture(std::string url, social::IImageDownloader& imageDownloader);

    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<engine::Label> m_rankLabel, m_nameLabel, m_scoreLabel;
    engine::Ref<MultiRewardDisplay> m_claimableLeaderboardRewardDisplay;
    engine::Ref<engine::Image> m_avatarImage;
    engine::List<RankBackground> m_medalRankBackgrounds;  // from rank 1
    std::string m_socialPictureUrl;
};

// A leaderboard as a list that scrolls. While the player's own row is out of sight, a copy of it clings to the edge behind which
// it lies. It stands on the list's viewport.
class EventLeaderboardComponent : public engine::Component, public engine::IUpdated {
public:
    EventLeaderboardComponent();
    ~EventLeaderboardComponent() override;

    void Initialise(content::ContentAbstractionSystem& cas, const presentation::GameLocalisationService& texts,
                    const social::PlayerProfileService& playerProfileService, social::IImageDownloader& imageDownloaderService);
    void DisplayLeaderboardScores(const LeaderboardScores& scores, const ILeaderboardRewardProvider& rewards);
    // Updates a list that is shown already: it stays where the player has scrolled to, and as it is when nothing has changed. True
    // when there are new rows.
    bool UpdateLeaderboardScores(const LeaderboardScores& scores, const ILeaderboardRewardProvider& rewards);
    // The player's profile as the backend has it; an empty one when it can't be read.
    static social::BrisaProfile ReadProfile(const leaderboards::ScoreModel& score);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    void BuildRows(const LeaderboardScores& scores, const ILeaderboardRewardProvider& rewards);
    social::BrisaProfile GetBrisaProfileForScoreModel(const leaderboards::ScoreModel& score) const;
    std::shared_ptr<engine::Sprite> GetSpriteForUser(const social::BrisaProfile& profile);
    void UpdateOverlayVisibilities(glm::vec2 scrollPosition);

    engine::Shared<engine::Template> m_entryTemplate, m_playerEntryTemplate;
    engine::Ref<engine::SceneObject> m_leaderboardEntriesRoot;
    engine::Ref<engine::ScrollView> m_scrollRect;
    engine::Ref<LeaderboardEntryView> m_playerOverlayTop, m_playerOverlayBottom;

    std::unique_ptr<content::CASK> m_cask;
    engine::Maybe<const presentation::GameLocalisationService> m_texts;
    engine::Maybe<const social::PlayerProfileService> m_playerProfileService;
    engine::Maybe<social::IImageDownloader> m_imageDownloaderService;
    LeaderboardScores m_shownScores;
    engine::Ref<LeaderboardEntryView> m_playerEntryInLeaderboard;
    std::optional<std::int64_t> m_builtInFrame;  // the frame in which the rows were made; none once they have their places
};

}  // namespace events
