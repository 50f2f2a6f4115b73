#include "app/clumsy/clumsy_player.h"

#include <filesystem>
#include <fmt/core.h>

#include "board_accounts.h"
#include "engine/app/screen.h"
#include "engine/input/input.h"
#include "game/account/progress/win_streak_service.h"
#include "game/account/shards/shard_system_service.h"
#include "game/board/board_info_service.h"
#include "game/world/world_scene_mono.h"
#include "kit/framework/scenes/game_transition_service.h"

namespace clumsy {

using engine::InputKind;
using engine::TimeSpan;
using enum account::InventoryTypeEnum;

const std::vector<ClumsyPlayer::Habit> ClumsyPlayer::k_habits{
    {50, &ClumsyPlayer::PressAButton},
    {8, &ClumsyPlayer::PressWithoutLooking},
    {12, &ClumsyPlayer::Swipe},
    {3, &ClumsyPlayer::GoBack},
    {15, &ClumsyPlayer::Watch},
    {1, &ClumsyPlayer::LookAway},
    {3, &ClumsyPlayer::HastenTheLevel},
    {2, &ClumsyPlayer::LoseOrFindTheNetwork},
    {3, &ClumsyPlayer::TroubleTheServers},
    {1, &ClumsyPlayer::EndTheTrouble},
};

ClumsyPlayer::ClumsyPlayer(int seed) : m_chance(static_cast<std::uint64_t>(seed) + 1) {
    server.StartCalendar();
    clock.now = clock.now + TimeSpan::Hours(Draw(24 * 60));
    setup.seed = m_chance.Bits() | 1;
    setup.hasShards = Draw(2) == 0;
    setup.hasAdverts = Draw(2) == 0;
    // The game's own news of what he has met.
    for (const char* news :
         {"A tester wanted this call to fail", "ConnectionError", "The token is unknown or has expired", "OnPurchaseFailed"})
        AllowError(news);
}

void ClumsyPlayer::BeginSomewhere() {
    Prepare([this](account::GameAccount& account) {
        account.MatchGameProgress().SetLevelIndex(2 + Draw(60));
        account.WinStreakProgress().SetTier(Draw(4));
        account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
        if (Draw(4) > 0) SkipBoardIntroductions(account);
        if (Draw(3) == 0) BuildUpBoard(account, *Service<board::BoardInfoService>().LoadBoardInfo(account.Board().GetBoardIndex()));
        if (Draw(2) == 0) Service<account::ShardSystemService>().SetTutorialSeen(true);
        for (const auto boost : engine::EnumValues<account::PreGameBoostType>())
            Game().Set(static_cast<account::InventoryTypeEnum>(boost), Draw(3));
        for (const auto boost : engine::EnumValues<account::InGameBoostType>())
            Game().Set(static_cast<account::InventoryTypeEnum>(boost), Draw(3));
        Game().Set(Money, Draw(5000));
        Game().Set(Dice, Draw(30));
    });
    RunFrames(60);
    SwitchOff();
    std::filesystem::copy(phone.Path(), m_tablet.Path(), std::filesystem::copy_options::recursive);
}

void ClumsyPlayer::PlayForAWhile() {
    int allWeights = 0;
    for (const Habit& habit : k_habits) allWeights += habit.weight;
    TakeADevice();
    for (int actions = Draw(300); actions > 0; --actions) {
        int choice = Draw(allWeights);
        auto habit = k_habits.begin();
        for (; choice >= habit->weight; ++habit) choice -= habit->weight;
        (this->*habit->act)();
        RunFrames(Draw(12));
    }
}

void ClumsyPlayer::TakeADevice() {
    setup.isOnline = Draw(6) > 0;
    const bool takesTablet = Draw(4) == 0;
    Note(fmt::format("takes the {}, {}", takesTablet ? "tablet" : "phone", setup.isOnline ? "online" : "offline"));
    StartOn(takesTablet ? m_tablet : phone);
    m_promises.Follow(takesTablet ? "tablet" : "phone", Game());
}

void ClumsyPlayer::PressAButton() {
    // Some lead on in the game, and he likes them best.
    static const std::set<std::string> s_favourites{"Roll", "LevelEntryButtonPressed", "EnterLevel", "Pay", "Approve"};
    std::vector<Tappable> buttons = AllTappable();
    const auto isFavourite = [](const Tappable& button) { return s_favourites.contains(button.name); };
    if (Draw(3) == 0 && std::ranges::any_of(buttons, isFavourite)) std::erase_if(buttons, std::not_fn(isFavourite));
    if (buttons.empty()) return;
    const Tappable& button = m_chance.Choose(buttons);
    const int times = 1 + Draw(2);
    Note(fmt::format("presses {} {}", button.name, times == 2 ? "twice" : ""));
    for (int time = 0; time < times; ++time) Tap(button.place);
}

void ClumsyPlayer::PressWithoutLooking() {
    const glm::vec2 size = Game().Engine().GetScreen().Size();
    Tap(size * glm::vec2(m_chance.Float(), m_chance.Float()));
}

void ClumsyPlayer::Swipe() {
    const glm::vec2 from(30 + Draw(480), 250 + Draw(500));
    const float way = Draw(2) ? 55 : -55;
    Journey::Swipe(from, from + (Draw(2) ? glm::vec2(way, 0) : glm::vec2(0, way)));
}

void ClumsyPlayer::GoBack() {
    Note("goes back");
    PressBackKey();
}

// The phone lies there for minutes or days.
void ClumsyPlayer::LookAway() {
    Note("looks away");
    Game().Engine().GetInput().Send({.kind = InputKind::Pause, .number = 1});
    RunFrames(1);
    Game().Sleep(TimeSpan::Minutes(Draw(2) ? Draw(60) : Draw(4 * 24 * 60)));
    Game().Engine().GetInput().Send({.kind = InputKind::Pause, .number = 0});
    RunFrames(1);
}

// Levels last longer than a test may.
void ClumsyPlayer::HastenTheLevel() {
    const auto scene = match_scene::MatchGameSceneMono::Instance();
    const auto service = scene ? scene->Services().sessionService : nullptr;
    if (!service || !service->IsActiveMode(match_scene::ZELKMatchGameSessionModeEnum::OpenPlay) || service->Session().Moves() < 2) return;
    Note("ends the level");
    Draw(3) ? Game().ReachObjectives() : service->Session().SetMoves(1);
}

void ClumsyPlayer::LoseOrFindTheNetwork() {
    const bool isOnline = Draw(3) > 0;
    Note(isOnline ? "is online" : "is offline");
    Game().Network().SetOnline(isOnline);
}

// Requests are refused, delayed or lost, or carried out with the answer lost.
void ClumsyPlayer::TroubleTheServers() {
    using enum stand_ins::Trouble;
    static constexpr const char* k_methods[] = {"", "", "GET", "PUT", "POST"};
    static constexpr const char* k_paths[] = {"/", "/", "/player-state", "/inventory", "/players", "/contentengine", "/events"};
    static constexpr int k_refusals[] = {500, 503, 400, 401, 404, 409, 412, 429};
    stand_ins::Fault fault{
        .path = k_paths[Draw(std::size(k_paths))], .method = k_methods[Draw(std::size(k_methods))], .times = 1 + Draw(10)};
    switch (Draw(4)) {
        case 0: fault.status = k_refusals[Draw(std::size(k_refusals))]; break;
        case 1: fault.delivery.delaySeconds = m_chance.Float(0, 20); break;
        case 2: fault.delivery.trouble = Silence; break;
        default: fault.delivery.trouble = Draw(2) ? BreakOff : Stall;
    }
    Note(fmt::format("meets trouble: {} {}, {} times, status {}, {}, after {} s", fault.method, fault.path, fault.times, fault.status,
                     engine::EnumName(fault.delivery.trouble), fault.delivery.delaySeconds));
    server.AddFault(fault);
}

void ClumsyPlayer::EndTheTrouble() {
    Note("has no more trouble");
    server.ClearFaults();
    Game().Network().SetOnline(true);
}

testing::AssertionResult ClumsyPlayer::FindBack() {
    constexpr int k_framesBetweenLooks = 15;
    EndTheTrouble();
    std::map<std::string, int> tries;  // what he has pressed least often comes first
    for (int look = 0; look < 4 * k_patience / k_framesBetweenLooks; ++look) {
        if (CanPlayOn()) return testing::AssertionSuccess();
        const std::vector<Tappable> buttons = AllTappable();
        const auto next = std::ranges::min_element(buttons, {}, [&](const Tappable& button) { return tries[Screen() + button.name]; });
        if (next == buttons.end() || Draw(5) == 0) {
            PressWithoutLooking();  // not all that one can touch is a button
        } else {
            Note("tries " + next->name);
            ++tries[Screen() + next->name];
            Tap(next->place);
        }
        RunFrames(k_framesBetweenLooks);
    }
    SavePicture("Stuck");
    return testing::AssertionFailure() << Situation();
}

bool ClumsyPlayer::CanPlayOn() {
    if (world::WorldSceneMono::Instance())
        return Screen() == "FSWaitForWorldSceneInput" && (CanTap("Roll") || CanTap("LevelEntryButtonPressed"));
    const auto level = match_scene::MatchGameSceneMono::Instance();
    const auto service = level ? level->Services().sessionService : nullptr;
    return Screen() == "FSMatchGameSession" && service && service->IsActiveMode(match_scene::ZELKMatchGameSessionModeEnum::OpenPlay) &&
           service->Session().Moves() > 0;
}

void ClumsyPlayer::ComeBackToEveryDevice() {
    server.ClearFaults();
    setup.isOnline = true;
    for (const TempFolder* device : {&phone, &m_tablet}) {
        StartOn(*device);
        m_promises.Follow(device == &phone ? "phone" : "tablet", Game());
        ASSERT_TRUE(FindBack());
        RunFrames(120);
        m_promises.ExpectAllOrdersDelivered(Game());
    }
    m_promises.ExpectNoOrderDeliveredTwice();
}

void ClumsyPlayer::Note(const std::string& deed) {
    static const bool s_isWanted = std::getenv("CLUMSY_DIARY");
    if (s_isWanted) fmt::print(stderr, "{}, {}: {}\n", clock.now.ToText(), framework::SceneMono::Instance() ? Screen() : "", deed);
}

void ClumsyPlayer::Tap(glm::vec2 place) {
    // He stays the player that he is: of a deleted account there would be nothing to count.
    if (Screen() == "FSDeleteDataWarningPopup") return PressBackKey();
    for (const auto kind : {InputKind::FingerDown, InputKind::FingerUp}) {
        Game().Engine().GetInput().Send({.kind = kind, .number = 1, .position = place});
        RunFrames(1);
    }
}

void ClumsyPlayer::RunFrames(int frames) {
    for (; frames > 0; --frames) Game().RunFrame();
    for (; m_notedErrors < log.errors.size(); ++m_notedErrors) Note("ERROR " + log.errors[m_notedErrors]);
}

}  // namespace clumsy
