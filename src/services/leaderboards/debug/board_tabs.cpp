#include <fmt/core.h>
#include <regex>

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "kit/foundation/json.h"
#include "services/leaderboards/debug/leaderboard_tab.h"
#include "services/leaderboards/leaderboard_debug_parts.h"
#include "services/leaderboards/leaderboards_service.h"

namespace leaderboards {

namespace {

using Text = engine::Task<std::optional<std::string>>;

int RecordsIn(const engine::TextField& field) { return engine::ParseInt(engine::Trim(field.Text())).value_or(0); }

std::string Line(int rank, const std::string& name, int score, bool isFlagged, bool isOwn) {
    static const std::regex s_tagStart("<");  // players choose their own names, which could contain tags
    const std::string text =
        fmt::format("{} - {} - {}{}", rank, std::regex_replace(name, s_tagStart, "‹"), score, isFlagged ? " - flagged" : "");
    return isOwn ? "\n<color=green>" + text + "</color>" : "\n" + text;
}

LeaderboardsPlayerProfile ProfileOf(const ScoreModel& score) {
    try {
        if (score.playerProfile) return foundation::Json::Deserialize<LeaderboardsPlayerProfile>(*score.playerProfile);
    } catch (const engine::DataError&) {
    }
    return {};
}

std::string LinesOf(const engine::List<ScoreModel>& scores) {
    std::string lines;
    for (const ScoreModel& score : scores) {
        const LeaderboardsPlayerProfile profile = ProfileOf(score);
        const std::string& name = profile.nickname.empty() ? score.player : profile.nickname;
        lines += Line(score.rank, name, score.rankedScore, profile.flagged, score.currentPlayer);
    }
    return lines;
}

std::string UrlLine(const engine::List<LinksModel>& links) { return "URL: " + FindHref(links, "self") + "\n"; }

std::string OrderingLine(const engine::List<std::string>& ordering) {
    return "Ordering: " + (ordering.empty() ? "No ordering specified" : engine::Join(ordering, " ")) + "\n";
}

// The tab for the global board, or for that of the region.
class BoardTab : public FetchingLeaderboardTab {
public:
    void Describe(engine::Fields& f) override {
        FetchingLeaderboardTab::Describe(f);
        f("IsGlobalLeaderboardTab", m_isGlobalLeaderboardTab)("TitleText", m_titleText)("AppendPlayer", m_appendPlayer);
    }

protected:
    void ShowTitle(std::string_view whose) {
        m_titleText->SetText(fmt::format("{} {} Leaderboard", whose, m_isGlobalLeaderboardTab ? "Global" : "Regional"));
    }
    bool IsGlobal() const { return m_isGlobalLeaderboardTab; }
    bool AppendsPlayer() const { return m_appendPlayer->IsOn(); }

private:
    bool m_isGlobalLeaderboardTab = false;
    engine::Ref<engine::Label> m_titleText;
    engine::Ref<engine::Toggle> m_appendPlayer;
};

class PlayerLeaderboardTab : public BoardTab {
protected:
    void OnCreated() override { ShowTitle("Player"); }

    Text FetchText() override {
        const auto get = IsGlobal() ? &LeaderboardsService::GetGlobalLeaderboardRanks : &LeaderboardsService::GetRegionalLeaderboardRanks;
        const auto board = co_await (Service().*get)(AppendsPlayer(), IgnoresCache());
        if (!board) co_return std::nullopt;
        const LeaderboardRanksModel ranks = board->ranks.value_or(LeaderboardRanksModel());
        const LeaderboardDataModel data = board->data.value_or(LeaderboardDataModel());
        co_return UrlLine(ranks.links) + "Score type: " + data.scoreType + "\n" +
            "Flush time: " + (board->data ? data.leaderboardFlushTime : "no data, unable to determine") + "\n" +
            OrderingLine(data.ordering) + LinesOf(ranks.scores);
    }
};

class ClanLeaderboardTab : public BoardTab {
protected:
    void OnCreated() override { ShowTitle("Clans"); }

    Text FetchText() override {
        const auto get =
            IsGlobal() ? &LeaderboardsService::GetGlobalClanLeaderboardRanks : &LeaderboardsService::GetRegionalClanLeaderboardRanks;
        const std::string clan = ClanUuid();
        const auto board = co_await (Service().*get)(clan, AppendsPlayer(), IgnoresCache());
        if (!board) co_return std::nullopt;
        const ClanLeaderboardRanksModel ranks = board->ranks.value_or(ClanLeaderboardRanksModel());
        std::string text = UrlLine(ranks.links) + "Score type: " + ranks.scoreType + "\n" + "Flush time: " + board->flushTime.ToText() +
                           "\n" + OrderingLine(ranks.ordering);
        for (const ClanRankScoreModel& score : ranks.scores) text += Line(score.rank, score.name, score.score, false, score.clan == clan);
        co_return text;
    }
};

// The tab for any leaderboard, by its address.
class UrlTab : public FetchingLeaderboardTab {
public:
    void Describe(engine::Fields& f) override {
        FetchingLeaderboardTab::Describe(f);
        f("LeaderboardUrlInput", m_leaderboardUrlInput)("RecordSizeInput", m_recordSizeInput);
    }

protected:
    const std::string& Url() const { return m_leaderboardUrlInput->Text(); }
    int RecordSize() const { return RecordsIn(*m_recordSizeInput); }

private:
    engine::Ref<engine::TextField> m_leaderboardUrlInput, m_recordSizeInput;
};

class PlayerLeaderboardByUrlTab : public UrlTab {
public:
    void Describe(engine::Fields& f) override {
        UrlTab::Describe(f);
        f("AppendRanksToggle", m_appendRanksToggle)("AppendRecordSizeToggle", m_appendRecordSizeToggle)("BucketIdInput", m_bucketIdInput);
    }

protected:
    Text FetchText() override {
        const auto board = co_await Service().GetLeaderboardRanksByUrl(Url(), m_appendRanksToggle->IsOn(), m_appendRecordSizeToggle->IsOn(),
                                                                       RecordSize(), m_bucketIdInput->Text(), IgnoresCache());
        if (!board) co_return std::nullopt;
        co_return UrlLine(board->links) + "\n" + LinesOf(board->scores);
    }

private:
    engine::Ref<engine::Toggle> m_appendRanksToggle, m_appendRecordSizeToggle;
    engine::Ref<engine::TextField> m_bucketIdInput;
};

class ClanLeaderboardByUrlTab : public UrlTab {
protected:
    Text FetchText() override {
        const std::string clan = ClanUuid();
        const auto board = co_await Service().GetClansLeaderboardRanksByUrl(Url(), RecordSize(), IgnoresCache());
        if (!board) co_return std::nullopt;
        std::string text = UrlLine(board->links) + "\n";
        for (const ClanRankScoreModel& score : board->scores)
            text += Line(score.rank, score.name, score.score, score.flagged, score.clan == clan);
        co_return text;
    }
};

const engine::Registered<PlayerLeaderboardTab> s_playerLeaderboardTab;
const engine::Registered<ClanLeaderboardTab> s_clanLeaderboardTab;
const engine::Registered<PlayerLeaderboardByUrlTab> s_playerLeaderboardByUrlTab;
const engine::Registered<ClanLeaderboardByUrlTab> s_clanLeaderboardByUrlTab;

}  // namespace

}  // namespace leaderboards
