#pragma once

#include <optional>
#include <string>

#include "engine/base/task.h"
#include "engine/scene/component.h"

namespace engine {
class Image;
class Label;
class Toggle;
}  // namespace engine

namespace leaderboards {

class LeaderboardsService;

// One tab of the testers' leaderboard screen. Its button is also its lamp: green for an answer, red for none.
class LeaderboardTab : public engine::Component {
public:
    void SetClanUuid(std::string clanUuid) { m_clanUuid = std::move(clanUuid); }
    void SetLeaderboardService(LeaderboardsService& leaderboardsService) { m_leaderboardsService = leaderboardsService; }
    // Makes the tab look as it did before its first call to the service.
    virtual void ResetUI() { ShowWaiting(false); }

    void Describe(engine::Fields& f) override;

protected:
    bool HasService() const { return static_cast<bool>(m_leaderboardsService); }
    LeaderboardsService& Service() const { return *m_leaderboardsService; }
    const std::string& ClanUuid() const { return m_clanUuid; }

    // Shows the lamp white; while a call runs the button can't be used.
    void ShowWaiting(bool isWaiting);
    void ShowOutcome(bool isGood);

private:
    engine::Ref<engine::Image> m_buttonImage;  // absent on a tab without a button
    engine::Maybe<LeaderboardsService> m_leaderboardsService;
    std::string m_clanUuid;
};

// A tab that reads a board and shows it.
class FetchingLeaderboardTab : public LeaderboardTab {
public:
    engine::Task<> OnClickGetLeaderboard();

    void Describe(engine::Fields& f) override;

protected:
    // Reads the board from the service, as the text that the tab shows; none when the service has no answer.
    virtual engine::Task<std::optional<std::string>> FetchText() = 0;
    bool IgnoresCache() const;

private:
    engine::Ref<engine::Toggle> m_ignoreCache;
    engine::Ref<engine::Label> m_scoresText;
};

}  // namespace leaderboards
