#include "app/clumsy/clumsy_player.h"

#include <filesystem>
#include <fmt/core.h>

#include "engine/app/folders.h"
#include "engine/app/screen.h"
#include "engine/draw/canvas.h"
#include "engine/input/input.h"
#include "engine/ui/text_field.h"
#include "engine/ui/widget_events.h"
#include "game/events/dig/minigame_dig_popups.h"
#include "game/framework/game_transition_service.h"
#include "game/world/world_scene_mono.h"
#include "kit/presentation/card_picker/card_picker_mono.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/account/rewards/unseen_rewards.h"
#include "rules/account/saved_game.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/board/board_info_service.h"
#include "rules/social/game_social_service.h"
#include "services/backend/game_manager_service.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "services/settings/remote_settings_service.h"
#include "stand_ins/server/calendar.h"
#include "trade_inbox.h"

namespace clumsy {

using engine::InputKind;
using engine::TimeSpan;
using enum account::InventoryTypeEnum;

namespace {

bool LeadsOn(const std::string& button) {
    static const std::set<std::string> s_buttons{"Roll", "LevelEntryButtonPressed", "EnterLevel", "Pay", "Approve", "Anna", "LaunchPicker"};
    return s_buttons.contains(button);
}

// "Buy" leads to the shop, too, when the player hasn't enough coins for the purchase.
bool LeadsToTheShop(const std::string& button) { return button == "AddMoneyButtonPressed" || button == "PurchasedButtonPressed"; }

constexpr glm::ivec2 k_screens[] = {{540, 960}, {540, 960}, {480, 1040}, {660, 960}, {1000, 1080}};

bool IsTelling() {
    static const bool s_isWanted = std::getenv("CLUMSY_DIARY");
    return s_isWanted;
}

}  // namespace

const std::vector<ClumsyPlayer::Habit> ClumsyPlayer::k_habits{
    {50, &ClumsyPlayer::PressAButton},
    {8, &ClumsyPlayer::PressWithoutLooking},
    {3, &ClumsyPlayer::PressWithBothThumbs},
    {12, &ClumsyPlayer::Swipe},
    {5, &ClumsyPlayer::Drag},
    {3, &ClumsyPlayer::GoBack},
    {3, &ClumsyPlayer::CloseTooEarly},
    {15, &ClumsyPlayer::Watch},
    {2, &ClumsyPlayer::LookAway},
    {2, &ClumsyPlayer::FoldOrUnfold},
    {3, &ClumsyPlayer::HastenTheLevel},
    {1, &ClumsyPlayer::FollowALink},
    {2, &ClumsyPlayer::ChangeWhoPlays},
    {1, &ClumsyPlayer::LookAtTheOtherDevice},
    {1, &ClumsyPlayer::InstallAnew},
    {2, &ClumsyPlayer::LoseOrFindTheNetwork},
    {3, &ClumsyPlayer::TroubleTheServers},
    {1, &ClumsyPlayer::EndTheTrouble},
    {1, &ClumsyPlayer::TroubleTheStore},
    {2, &ClumsyPlayer::FillTheDevice},
    {1, &ClumsyPlayer::GetTickets},
    {1, &ClumsyPlayer::GetTrade},
    {1, &ClumsyPlayer::Travel},
    {1, &ClumsyPlayer::MissEvents},
    {1, &ClumsyPlayer::GetMoreOrLessTime},
    {2, &ClumsyPlayer::GetOtherSettings},
};

ClumsyPlayer::ClumsyPlayer(int seed) : m_chance(static_cast<std::uint64_t>(seed) + 1) {
    server.StartCalendar();
    clock.now = clock.now + TimeSpan::Hours(Draw(24 * 60));
    setup.seed = m_chance.Bits() | 1;
    setup.hasShards = Draw(2) == 0;
    setup.hasAdverts = Draw(2) == 0;
    m_mayDelete = Draw(10) == 0;
    m_mayFill = Draw(6) == 0;
    m_mayInstallAnew = Draw(6) == 0;
    const glm::ivec2 screen = k_screens[Draw(std::size(k_screens))];
    setup.width = screen.x;
    setup.height = screen.y;
    static constexpr float k_speeds[] = {60, 60, 60, 20, 5};
    setup.framesPerSecond = k_speeds[Draw(std::size(k_speeds))];
    // The errors by which the game reports the troubles that this player meets.
    for (const char* news :
         {"A tester wanted this call to fail", "ConnectionError", "The token is unknown or has expired", "OnPurchaseFailed",
          "This player has been removed", "The connection is lost", "Generic exception saving inventory to GM", "Can't write"})
        AllowError(news);
}

void ClumsyPlayer::BeginSomewhere() {
    // In one of six stories the tablet begins with a game of its own, and in another one without any. Who signs in on both devices then
    // has two games to choose from.
    const int tablet = Draw(6);
    if (tablet == 0) {
        BeginWithAnAccount();
        SwitchOff();
        for (const auto& entry : std::filesystem::directory_iterator(phone.Path())) {
            std::filesystem::copy(entry.path(), std::filesystem::path(m_tablet.Path()) / entry.path().filename(),
                                  std::filesystem::copy_options::recursive);
            std::filesystem::remove_all(entry.path());
        }
    }
    const bool isNew = Draw(6) == 0;
    if (!isNew) BeginWithAnAccount();
    setup.hasTutorial = true;
    if (isNew) Start();
    RunFrames(60);
    SwitchOff();
    if (tablet > 1) std::filesystem::copy(phone.Path(), m_tablet.Path(), std::filesystem::copy_options::recursive);
}

void ClumsyPlayer::BeginWithAnAccount() {
    constexpr int k_lastLevel = 60;
    Prepare([this](account::GameAccount& account) {
        account.MatchGameProgress().SetLevelIndex(Draw(6) == 0 ? k_lastLevel : 2 + Draw(k_lastLevel - 2));
        account.WinStreakProgress().SetTier(Draw(4));
        account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
        if (Draw(4) > 0) SkipBoardIntroductions(account);
        account.Strings().Set("EXPE_TollsAndWell", Draw(2) ? "Pot" : "Classic");
        account.Strings().Set("EXPE_PrizesOnGo", Draw(2) ? "Wheel" : "Classic");
        if (Draw(3) == 0) BuildUpBoard(account, *Service<board::BoardInfoService>().LoadBoardInfo(account.Board().GetBoardIndex()));
        if (Draw(2) == 0) Service<account::ShardSystemService>().SetTutorialSeen(true);
        for (const auto boost : engine::EnumValues<account::PreGameBoostType>()) {
            Game().Set(static_cast<account::InventoryTypeEnum>(boost), Draw(3));
            if (Draw(8) > 0) account.PreGameBoostIntroductionProgress().MarkConceptRewardPaid(boost);
        }
        for (const auto boost : engine::EnumValues<account::InGameBoostType>()) {
            Game().Set(static_cast<account::InventoryTypeEnum>(boost), Draw(3));
            if (Draw(8) > 0) account.InGameBoostIntroductionProgress().MarkConceptRewardPaid(boost);
        }
        Game().Set(Money, Draw(5000));
        Game().Set(Dice, Draw(60));
        Game().Set(Lives, Draw(6));
    });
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
        const bool isNewToHim = m_screens.insert(Screen()).second;
        if (isNewToHim && Draw(4) == 0) ASSERT_TRUE(FindBack());
    }
}

void ClumsyPlayer::TakeADevice() {
    setup.isOnline = Draw(6) > 0;
    Take(Draw(4) == 0 ? m_tablet : phone);
}

void ClumsyPlayer::Take(const TempFolder& device) {
    if (!m_fillings.empty()) {  // the device was full, so neither the player's latest progress nor his open offers were saved there
        m_promises.ReleaseFrom(DeviceName());
        m_promises.ForgetOffers();
    }
    m_device = &device;
    Note(fmt::format("takes the {}, {}", DeviceName(), setup.isOnline ? "online" : "offline"));
    StartOn(device);
    m_promises.Follow(DeviceName(), Game());
}

void ClumsyPlayer::PressAButton() {
    if (CanTap("LateAnswer")) RunFrames(Draw(300));  // perhaps until he may answer
    // The player likes best the buttons that lead on, and is curious about those that he doesn't know yet.
    std::vector<Tappable> buttons = AllTappable();
    if (buttons.empty()) {
        TryTakeACard();
        return;
    }
    const auto presses = [this](const Tappable& button) -> int& { return m_presses[Screen() + " " + button.name]; };
    const int mood = Draw(5);
    if (mood < 2 && std::ranges::any_of(buttons, LeadsOn, &Tappable::name))
        std::erase_if(buttons, [](const Tappable& button) { return !LeadsOn(button.name); });
    if (mood == 2) {
        const int fewest = presses(*std::ranges::min_element(buttons, {}, presses));
        std::erase_if(buttons, [&](const Tappable& button) { return presses(button) > fewest; });
    }
    const Tappable& button = m_chance.Choose(buttons);
    ++presses(button);
    const int times = 1 + Draw(2);
    Note(fmt::format("presses {} {}", button.name, times == 2 ? "twice" : ""));
    Tap(button.place);
    if (times == 2) {
        RunFrames(Draw(30));
        Tap(button.place);
    }
    const auto selected = Game().Engine().GetWidgetEvents().Selected();
    if (selected && selected->Find<engine::TextField>()) WriteSomething();
}

bool ClumsyPlayer::TryTakeACard() {
    const auto entries = Game().Engine().GetStage().FindAll<presentation::CardPickerEntryMono>();
    std::vector<const engine::SceneObject*> cards;
    for (const auto* entry : entries) {
        if (entry->Object().IsActiveInHierarchy()) cards.push_back(&entry->Object());
    }
    if (cards.empty()) return false;
    const engine::SceneObject& card = *m_chance.Choose(cards);
    Note("takes " + card.Name());
    Tap(card.FindInParents<engine::Canvas>()->WorldToScreen(card.Position()));
    return true;
}

void ClumsyPlayer::WriteSomething() {
    static constexpr const char* k_texts[] = {"Anna", "anna@mail.invalid",      "17",
                                              " ",    "<b>\"Ünï\" 骰子 🎲</b>", "a much longer text than fits"};
    const char* const text = k_texts[Draw(std::size(k_texts))];
    Note(fmt::format("writes {}", text));
    Game().Engine().GetInput().Send({.kind = InputKind::Text, .text = text});
    RunFrames(1);
}

void ClumsyPlayer::PressWithoutLooking() {
    const glm::vec2 size = Game().Engine().GetScreen().Size();
    Tap(size * glm::vec2(m_chance.Float(), m_chance.Float()));
}

// Presses two buttons in one frame. So two screens are asked for at once, or one while the other one is left.
void ClumsyPlayer::PressWithBothThumbs() {
    const std::vector<Tappable> buttons = AllTappable();
    if (buttons.empty()) return;
    const Tappable thumbs[] = {m_chance.Choose(buttons), m_chance.Choose(buttons)};
    const bool goesBack = Draw(4) == 0;
    Note(fmt::format("presses {} and {} at once {}", thumbs[0].name, thumbs[1].name, goesBack ? "and goes back" : ""));
    for (const auto kind : {InputKind::FingerDown, InputKind::FingerUp}) {
        for (int finger = 0; finger < 2; ++finger)
            Game().Engine().GetInput().Send({.kind = kind, .number = finger + 1, .position = thumbs[finger].place});
        if (goesBack && kind == InputKind::FingerUp) PressBackKey();
        RunFrames(1);
    }
}

// Swipes a short way, as one does to swap two pieces.
void ClumsyPlayer::Swipe() {
    const glm::vec2 size = Game().Engine().GetScreen().Size();
    const glm::vec2 from = size * glm::vec2(m_chance.Float(0.05f, 0.95f), m_chance.Float(0.25f, 0.78f));
    const float way = size.x * (Draw(2) ? 0.1f : -0.1f);
    Journey::Swipe(from, from + (Draw(2) ? glm::vec2(way, 0) : glm::vec2(0, way)));
}

// Drags a long way, as one does to move a page.
void ClumsyPlayer::Drag() {
    const glm::vec2 size = Game().Engine().GetScreen().Size();
    const float from = m_chance.Float(0.2f, 0.8f), to = m_chance.Float(0.2f, 0.8f);
    Journey::Swipe(size * (Draw(3) ? glm::vec2(0.5f, from) : glm::vec2(from, 0.5f)),
                   size * (Draw(3) ? glm::vec2(0.5f, to) : glm::vec2(to, 0.5f)));
}

void ClumsyPlayer::GoBack() {
    Note("goes back");
    for (int times = 1 + Draw(2); times > 0; --times) PressBackKey();
}

// Closes a screen while something that the player has won at an event is still on its way to him.
void ClumsyPlayer::CloseTooEarly() {
    static constexpr const char* k_collected[] = {"TokenRed", "minigame-dig-tokens", "picture-reveal-tokens", "collectible-item",
                                                  "event-board-tokens"};
    const auto events = foundation::ServiceManager::Get<events::EventService>();
    const char* const collected = k_collected[Draw(std::size(k_collected))];
    if (events && events->IsInitialised() && Screen() == k_idle) events->CollectItemById(collected, 1 + Draw(100));
    const auto dig = dynamic_cast<events::FSMinigameDigMainPopup*>(
        world::WorldSceneMono::Instance() ? world::WorldSceneMono::Instance()->GetFlowStack().Top().Get() : nullptr);
    if (dig && Screen() == dig->Name()) dig->DebugCompleteStage();
    RunFrames(Draw(300));
    const std::vector<Tappable> buttons = AllTappable();
    const auto cross = std::ranges::find(buttons, "Close", &Tappable::name);
    if (cross == buttons.end()) return;
    Note("closes it too early");
    Tap(cross->place);
}

// The game loses the focus. Either a message or the phone's menu lies over it, and it goes on; or the phone is put aside for
// minutes or days. The player's finger may rest on something at that moment.
void ClumsyPlayer::LookAway() {
    const auto send = [this](InputKind kind, std::int64_t number, glm::vec2 place = {}) {
        // Asks for the game each time, because another one may run by now.
        Game().Engine().GetInput().Send({.kind = kind, .number = number, .position = place});
    };
    const std::vector<Tappable> buttons = AllTappable();
    const std::optional<glm::vec2> held = !buttons.empty() && Draw(2) ? std::optional(m_chance.Choose(buttons).place) : std::nullopt;
    const bool isPutAside = Draw(2);
    Note(isPutAside ? "looks away" : "looks at a message");
    if (held) {
        send(InputKind::FingerDown, 1, *held);
        RunFrames(1);
    }
    send(InputKind::Focus, 0);
    if (isPutAside) send(InputKind::Pause, 1);
    if (held) send(InputKind::FingerUp, 1, *held);
    RunFrames(1 + Draw(60));
    if (isPutAside) {
        Game().Sleep(TimeSpan::Minutes(Draw(2) ? Draw(60) : Draw(4 * 24 * 60)));
        send(InputKind::Pause, 0);
    }
    send(InputKind::Focus, 1);
    RunFrames(1);
}

// The player folds or unfolds his phone, or drags the border of a split screen.
void ClumsyPlayer::FoldOrUnfold() {
    const glm::ivec2 size = k_screens[Draw(std::size(k_screens))];
    Note(fmt::format("has a screen of {} by {}", size.x, size.y));
    Game().Engine().GetScreen().SetSize(size);
    Game().Engine().GetScreen().SetNotch(0, 0, 0, Draw(2) * size.y / 20);
}

// Brings the level near its end, because levels last longer than a test may.
void ClumsyPlayer::HastenTheLevel() {
    const auto scene = match_scene::MatchGameSceneMono::Instance();
    const auto service = scene ? scene->Services().sessionService : nullptr;
    // A level must not end while the tutorial shows something in it.
    const bool isTaught = !service || Highlighting().Highlighting();
    if (isTaught || !service->IsActiveMode(match_scene::ZELKMatchGameSessionModeEnum::OpenPlay) || service->Session().Moves() < 2) return;
    Note("ends the level");
    Draw(3) ? Game().ReachObjectives() : service->Session().SetMoves(1);
}

// Starts the game by a link, such as one in a friend's message or an advert.
void ClumsyPlayer::FollowALink() {
    static constexpr const char* k_targets[] = {"FullShop",
                                                "CuratedShop",
                                                "PromoPlay",
                                                "BoardCollectionEvent",
                                                "MultiplierLeaderboardEvent",
                                                "CompetitiveBurstEvent",
                                                "RewardTrackEvent",
                                                "PictureRevealEvent",
                                                "Nowhere"};
    const char* const target = k_targets[Draw(std::size(k_targets))];
    Note(fmt::format("follows a link to {}", target));
    FollowLink(target);
    RunFrames(1);
}

// Signs out or in. Buttons that don't come up are passed over, so the player may also end halfway.
void ClumsyPlayer::ChangeWhoPlays() {
    if (Screen() != k_idle) return;
    Note("changes who plays");
    // Of two saved games he takes this device's, the account's or neither.
    static constexpr const char* k_games[] = {"Option0", "Option1", "Close"};
    const char* const account = Draw(3) ? "Anna" : "Ben";
    const char* const game = k_games[Draw(std::size(k_games))];
    const std::vector<const char*> buttons = Service<social::GameSocialService>().IsSocialNetworkLinked()
                                                 ? std::vector{"Settings", "SignOut", "ConfirmButtonPressed", "ConfirmButtonPressed"}
                                                 : std::vector{"Settings", "Save", "SignInWithGoogle", account, game, "OK", "Continue"};
    for (const char* button : buttons) Journey::Tap(button, 240);
}

// The player goes on without a network, and opens the game on his other device before this one has a network again. If he only
// looks at the game there, he must not be asked which of two games he keeps.
void ClumsyPlayer::LookAtTheOtherDevice() {
    if (!CanPlayOn()) return;
    const TempFolder& own = *m_device;
    const std::string player = Service<backend::GameManagerService>().Id();
    const auto atBackend = [&](const char* mark) {
        const auto save = server.Db().First(
            "SELECT json_extract(data, '$.AccountData.Strings.m_data.' || ?) AS mark FROM player_states WHERE player = ?", {mark, player});
        return save ? save->Text("mark") : "";
    };
    EndTheTrouble();
    Account().SaveEverywhere();
    RunFrames(300);
    const auto belongings = [&] {
        const std::string note = atBackend("SavedBelongings");
        return note.substr(note.find(' ') + 1);  // leaves out the note's first word, which is the tag of the save
    };
    const std::string sent = belongings();
    // Whether both devices have the same game. If not, the player's games went apart earlier, or a device that was full holds an
    // older one than it has sent.
    const bool isCommon = !m_mayFill && atBackend("ClientSaveTag") == Account().ClientSaveTag().Tag();
    Game().Network().SetOnline(false);
    Note("plays in a tunnel");
    for (int actions = Draw(30); actions > 0; --actions) {
        PressAButton();
        RunFrames(Draw(60));
    }
    setup.isOnline = true;
    Take(&own == &phone ? m_tablet : phone);
    RunFrames(600);
    for (int actions = std::max(0, Draw(20) - 10); actions > 0; --actions) PressAButton();
    const bool hasOnlyLooked = isCommon && belongings() == sent;
    Take(own);
    const bool isAsked = Game().RunUntil([this] { return Screen().ends_with("ConflictResolution"); }, 600);
    EXPECT_FALSE(isAsked && hasOnlyLooked) << "he is asked which game he keeps, though there is only one";
}

// The player deletes the game and installs it again, just after he has paid for something that hasn't come yet.
void ClumsyPlayer::InstallAnew() {
    if (!m_mayInstallAnew || Screen() != k_idle) return;
    Note("pays, deletes the game and installs it again");
    Game().Device().store.losesAnswers = true;
    for (const char* button : {"AddMoneyButtonPressed", "coins_2", "Pay"}) Journey::Tap(button, 60);
    const std::string player = Service<backend::GameManagerService>().Id();
    const bool isGuest = !server.Db().First("SELECT 1 FROM social_links WHERE player = ?", {player});
    m_promises.OnGameDeleted(isGuest ? player : "");
    const std::string game = Game().Engine().GetFolders().PersistentData();
    SwitchOff();
    m_fillings.clear();
    std::filesystem::remove_all(game);
    Take(*m_device);
}

void ClumsyPlayer::LoseOrFindTheNetwork() {
    const bool isOnline = Draw(3) > 0;
    Note(isOnline ? "is online" : "is offline");
    Game().Network().SetOnline(isOnline);
}

// Has the servers refuse, delay or lose requests, or carry them out and lose the answer.
void ClumsyPlayer::TroubleTheServers() {
    using enum stand_ins::Trouble;
    static constexpr const char* k_methods[] = {"", "", "GET", "PUT", "POST"};
    static constexpr const char* k_paths[] = {"/", "/", "/player-state", "/inventory", "/players", "/contentengine", "/events"};
    static constexpr int k_refusals[] = {500, 503, 400, 401, 404, 409, 412, 429};
    stand_ins::Fault fault{.path = k_paths[Draw(std::size(k_paths))], .method = k_methods[Draw(std::size(k_methods))], .times = Draw(10)};
    if (fault.times == 0) fault.times = -1;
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

// Fills the device, as with films: what the game has saved stays, but there is no room for anything newer.
void ClumsyPlayer::FillTheDevice() {
    if (!m_mayFill) return;
    Note("has no room on the device");
    m_promises.ReleaseFrom(DeviceName());
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(m_device->Path())) {
        const std::string file = entry.path();
        if (entry.is_regular_file() && !file.ends_with(".new")) files.push_back(file);
    }
    for (const std::string& file : files) {
        // Puts folders where new versions of the files would be written, so that writing them fails.
        for (const std::string& name : {file + ".new.new", file.substr(0, file.rfind('.')) + ".staging.ds.new"}) {
            std::error_code isThere;
            if (std::filesystem::create_directory(name, isThere)) m_fillings.push_back(name);
        }
    }
}

void ClumsyPlayer::EndTheTrouble() {
    Note("has no more trouble");
    // The player may leave the device before the game has saved there again.
    if (!m_fillings.empty()) m_promises.ReleaseFrom(DeviceName());
    for (const std::string& filling : std::exchange(m_fillings, {})) std::filesystem::remove(filling);
    server.ClearFaults();
    Game().Network().SetOnline(true);
    stand_ins::StandInStore& store = Game().Device().store;
    store.losesConfirmations = store.losesAnswers = store.failsToFetchProducts = false;
    store.timeUntilApproval = TimeSpan::Seconds(10);
    Game().Device().adverts.outcome = {};
}

void ClumsyPlayer::TroubleTheStore() {
    stand_ins::StandInDevice& device = Game().Device();
    device.store.losesConfirmations = Draw(2);
    device.store.losesAnswers = Draw(4) == 0;
    device.store.failsToFetchProducts = Draw(2);
    device.store.timeUntilApproval = Draw(2) ? TimeSpan::Seconds(10) : TimeSpan::Hours(1 + Draw(48));
    device.adverts.outcome = m_chance.Choose(engine::EnumValues<stand_ins::StandInAdverts::Outcome>());
    Note(fmt::format("meets trouble: adverts {}, {} confirmations, {} answers, {} products, approvals after {} h",
                     engine::EnumName(device.adverts.outcome), device.store.losesConfirmations ? "no" : "with",
                     device.store.losesAnswers ? "no" : "with", device.store.failsToFetchProducts ? "no" : "with",
                     device.store.timeUntilApproval.TotalSeconds() / 3600));
}

// The sweepstakes' partner sends tickets to all who play.
void ClumsyPlayer::GetTickets() {
    for (const stand_ins::EventRun& run : stand_ins::EventRun::Listed(server)) {
        if (run.name != "Sweepstakes") continue;
        Note("gets tickets");
        for (const char* account : {"anna", "ben"})
            server.Handle(
                {"POST", fmt::format("/stand-in/sweepstakes/{}.GB/{}", run.Id(), account), {}, R"({"SE": 500, "brown_1_x1": 1})"});
    }
}

// Another player, who has met this one on the board, leaves a trade in his inbox.
void ClumsyPlayer::GetTrade() {
    const auto backend = foundation::ServiceManager::Get<backend::GameManagerService>();
    if (!backend || backend->Id().empty()) return;
    Note("gets a trade");
    LeaveTrade(server, clock.now, backend->Id(), TradeRecord(backend->Id(), "InGameBoostShuffle", Draw(2) ? 3 : -3));
}

// Takes the player to another country. Sweepstakes are held in the first two.
void ClumsyPlayer::Travel() {
    static constexpr const char* k_countries[] = {"GB", "CA", "FR"};
    const char* const country = k_countries[Draw(std::size(k_countries))];
    Note(fmt::format("travels to {}", country));
    server.SetSwitch("geo", engine::Value::Object{{"type", "allowed"}, {"country", country}, {"region", ""}});
}

// The studio withdraws some events for a while.
void ClumsyPlayer::MissEvents() {
    server.SetSwitch("withdrawn", engine::Value::Array{});
    const bool isAnyWithdrawn = Draw(2);
    engine::Value::Array withdrawn;
    for (const std::string& event : server.Content().List("events")) {
        if (!isAnyWithdrawn || !Draw(2)) continue;
        withdrawn.push_back("events/" + event);
        m_promises.ForgetRewardsOf("events/" + event);
    }
    Note(fmt::format("misses {} events", withdrawn.size()));
    server.SetSwitch("withdrawn", withdrawn);
}

// The studio moves an event's end, also after the player has seen it.
void ClumsyPlayer::GetMoreOrLessTime() {
    const std::vector<std::string> events = server.Content().List("events");
    if (events.empty()) return;
    const std::string& event = events[static_cast<std::size_t>(Draw(static_cast<int>(events.size())))];
    const int days = 1 + Draw(9);
    Note(fmt::format("has {} days for {}", days, event));
    // An event that isn't listed begins anew when it comes back to the calendar, and so its rewards do, too.
    const auto isIt = [&](const stand_ins::EventRun& run) { return run.name == event; };
    if (std::ranges::none_of(stand_ins::EventRun::Listed(server), isIt)) m_promises.ForgetRewardsOf("events/" + event);
    Reschedule(event, {{"days", days}});
}

// The studio changes the settings of one feature, and takes back the change that it made last time. The game learns of both at
// once, whatever the player is doing.
void ClumsyPlayer::GetOtherSettings() {
    static const engine::Value s_settings = engine::ParseJson(engine::ReadFile("tests/app/clumsy/settings.json").value());
    auto [type, payload] = s_settings.AsObject()[static_cast<std::size_t>(Draw(static_cast<int>(s_settings.AsObject().size())))];
    Note("gets other settings: " + type);
    payload.Set("Priority", 1);
    server.Content().Put("settings/Changed.json", engine::WriteJson(engine::Value::Object{{"type", type}, {"payload", payload}}));
    const auto backend = foundation::ServiceManager::Get<backend::GameManagerService>();
    if (!backend || backend->Id().empty()) return;
    foundation::ServiceManager::Get<dlc::ContentEngineService>()->SwitchUser();
    RunFrames(20);
    // The player may have ended the game in these frames.
    if (const auto service = foundation::ServiceManager::Get<settings::RemoteSettingsService>())
        service->RefreshSettingsFromContentEngine();
}

testing::AssertionResult ClumsyPlayer::FindBack() {
    constexpr int k_framesBetweenLooks = 15;
    EndTheTrouble();
    std::map<std::string, int> tries;  // how often the player has pressed each button; the least pressed comes next
    int looksAtTheHand = 0;
    std::string lessonBefore;
    for (int look = 0; look < 4 * k_patience / k_framesBetweenLooks; ++look) {
        if (CanPlayOn()) return SeesWhatHeHas();
        const std::string lesson = Highlighting().Highlighting() ? ShownStep() : "";
        // The hand of the tutorial's next step takes a moment to come.
        const bool isSameLesson = std::exchange(lessonBefore, lesson) == lesson && !lesson.empty();
        looksAtTheHand = isSameLesson ? looksAtTheHand + 1 : 0;
        if (looksAtTheHand > 3) {
            Note("does as " + lesson + " shows");
            DoAsShown(lesson);
            looksAtTheHand = 0;
            continue;
        }
        const std::vector<Tappable> buttons = AllTappable();
        // Buttons that lead on into something new, or into the shop, come later: another scratch card, for instance, would keep the
        // player for a minute.
        const auto reluctance = [&](const Tappable& button) {
            return tries[Screen() + button.name] + (LeadsOn(button.name) || LeadsToTheShop(button.name) ? 3 : 0);
        };
        const auto next = std::ranges::min_element(buttons, {}, reluctance);
        if (next != buttons.end() && Draw(5) > 0) {
            Note("tries " + next->name);
            ++tries[Screen() + next->name];
            Tap(next->place);
        } else if (Screen().starts_with("FSShowAdFlow") && Draw(8) == 0) {
            LookAway();  // an advert that went wrong may never report its end, so the player leaves the game and comes back
        } else if (next != buttons.end() || !TryTakeACard()) {
            Draw(3) ? PressWithoutLooking() : Drag();  // what can be touched isn't always a button, or in sight
        }
        RunFrames(k_framesBetweenLooks);
    }
    SavePicture("Stuck");
    return testing::AssertionFailure() << Situation();
}

// Whether the counters show all that the player has. Ceremonies hold back from the counters what they show, and must have released
// all of it when the board is idle. By then he must also have seen what an event has given him on a screen that he closed.
testing::AssertionResult ClumsyPlayer::SeesWhatHeHas() {
    std::string heldBack;
    const auto isAllShown = [&] {
        heldBack.clear();
        for (const auto type : {Money, Dice, EndOfContentDice, SocialFeatureCard}) {
            const int hidden = Game().Count(type) - Account().DeferredInventory().GetQuantity(type);
            if (hidden != 0) heldBack += fmt::format("{} {} ", hidden, engine::EnumName(type));
        }
        if (const auto gift = Account().Saved<account::UnseenRewards>().Oldest()) heldBack += gift->occasion;
        return heldBack.empty();
    };
    const auto isIdle = [this] { return Screen() == k_idle; };
    Game().RunUntil([&] { return !isIdle() || isAllShown(); });
    if (!isIdle() || heldBack.empty()) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "He isn't shown " << heldBack;
}

bool ClumsyPlayer::CanPlayOn() {
    if (world::WorldSceneMono::Instance()) return Screen() == k_idle && (CanTap("Roll") || CanTap("LevelEntryButtonPressed"));
    const auto level = match_scene::MatchGameSceneMono::Instance();
    const auto service = level ? level->Services().sessionService : nullptr;
    return Screen() == "FSMatchGameSession" && service && service->IsActiveMode(match_scene::ZELKMatchGameSessionModeEnum::OpenPlay) &&
           service->Session().Moves() > 0;
}

void ClumsyPlayer::ComeBackToEveryDevice() {
    server.ClearFaults();
    setup.isOnline = true;
    for (const TempFolder* device : {&phone, &m_tablet}) {
        Take(*device);
        ASSERT_TRUE(FindBack());
        RunFrames(120);
        m_promises.ExpectAllOrdersDelivered(Game());
    }
    if (const char* const file = std::getenv("CLUMSY_SAVE")) WriteSavedGame(file, Account(), Service<board::BoardInfoService>());
    m_promises.ExpectNoOrderDeliveredTwice();
    m_promises.ExpectEveryPlayerToHaveHisOwn(server.Db());
}

void ClumsyPlayer::Note(const std::string& deed) {
    if (IsTelling()) fmt::print(stderr, "{}, {}: {}\n", clock.now.ToText(), framework::SceneMono::Instance() ? Screen() : "", deed);
}

void ClumsyPlayer::Tap(glm::vec2 place) {
    for (const auto kind : {InputKind::FingerDown, InputKind::FingerUp}) {
        Game().Engine().GetInput().Send({.kind = kind, .number = 1, .position = place});
        RunFrames(1);
    }
}

// Fails if the game sends the same request again and again, whatever the servers answer: that would bring them down, and empty the
// phones' batteries.
void ClumsyPlayer::ExpectNoCallWithoutEnd() {
    constexpr int k_seconds = 10, k_most = 30;
    m_framesUntilCount = k_seconds * 60;
    for (const auto& [method, path] : {std::pair("PUT", "/player-state"), {"PATCH", "/inventory"}, {"PUT", "/player-profiles"}}) {
        const int now = server.CountCalls(method, path);
        const int calls = now - std::exchange(m_calls[path], now);
        EXPECT_LE(calls, k_most) << method << " " << path << " within " << k_seconds << " s";
    }
}

void ClumsyPlayer::RunFrames(int frames) {
    for (; frames > 0; --frames) {
        Game().RunFrame();
        // Most players don't delete their account, so that there is something to compare at the end.
        if (!m_mayDelete && Screen() == "FSDeleteDataWarningPopup") PressBackKey();
        if (Game().Engine().IsQuitting()) Take(*m_device);
        if (IsTelling() && Screen() != m_lastScreen) Note("comes from " + std::exchange(m_lastScreen, Screen()));
        if (m_framesUntilCount-- == 0) ExpectNoCallWithoutEnd();
    }
    for (; m_notedErrors < log.errors.size(); ++m_notedErrors) Note("ERROR " + log.errors[m_notedErrors]);
}

}  // namespace clumsy
