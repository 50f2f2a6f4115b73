#pragma once

#include "app/bootstrap/game.h"
#include "app/qa/autoplay/autoplay_utility.h"
#include "app/qa/terms_acceptor.h"
#include "engine/app/engine.h"
#include "engine/app/preferences.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "engine/ui/button.h"
#include "fake_clock.h"
#include "game/match_scene/match_game_scene_mono.h"
#include "game/match_scene/match_game_session_service.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/roots/app_mono.h"
#include "match3/core/objectives/objectives_progress.h"
#include "rules/account/game_account_service.h"
#include "rules/account/lives/player_lives_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/config/game_configuration_service.h"
#include "services/content/game_content_service.h"
#include "stand_ins/device/stand_in_device.h"
#include "stand_ins/server/doors/direct_door.h"
#include "stand_ins/server/server.h"
#include "temp_folder.h"

// The phone that a game runs on, and what lies around it.
struct DeviceSetup {
    int width = 540, height = 960;
    float framesPerSecond = 60;
    std::vector<std::string> commandLine;
    FakeClock* clock = nullptr;  // a clock that goes on between two starts; without it, each start is at the same time
    std::uint64_t seed = 5;
    std::function<void()> afterFrame;
    stand_ins::Server* server = nullptr;  // a server that several phones share; without it, the phone has its own
    bool isOnline = true;
    std::string installerName;  // the app that has installed the game
    bool isStoreInstall = false;
    bool asksForNotifications = false;  // whether the game may ask about notifications; else the player has answered before
    bool hasShards = false;             // shards, and with them opponents on the board, as in the shipped game
    bool hasAdverts = false;
    stand_ins::StandInAdverts::Outcome advertOutcome{};  // how adverts go, also those that are loaded at the start
    // When set, the game reaches its server over real sockets and not by direct calls.
    engine::Maybe<settings::IReachability> loopback;
    bool acceptsTerms = true;  // whether the terms are accepted by themselves when the start asks
    bool hasTutorial = false;
    std::string firstScene = "StartupScene";
    bool isSilent = true;   // when false, a sound device is opened and sounds are decoded ahead, as for a player
    std::string soundFile;  // when set, what the player would hear is recorded in this file
};

// The whole game, from its start in a player's folder until the object ends: like a phone whose battery is taken out, for
// nothing is saved then. The device's clock runs with the frames, however fast or slowly they come.
class GameOnDevice {
public:
    explicit GameOnDevice(const TempFolder& folder, DeviceSetup setup = {})
        : m_clock(setup.clock ? *setup.clock : m_ownClock),
          m_frameSeconds(1 / setup.framesPerSecond),
          m_withholdsShards(!setup.hasShards),
          m_afterFrame(std::move(setup.afterFrame)),
          m_ownServer({folder.Path() + "/StandInServer", stand_ins::ContentFiles::ProjectFolder(), setup.seed}, m_clock),
          m_network(setup.server ? *setup.server : m_ownServer, m_clock),
          m_engine({.commandLine = std::move(setup.commandLine),
                    .dataFolder = folder.Path(),
                    .isOffscreen = true,
                    .isSilent = setup.isSilent,
                    .soundFile = std::move(setup.soundFile),
                    .width = setup.width,
                    .height = setup.height,
                    .clock = &m_clock,
                    .seed = setup.seed}),
          m_device(m_engine),
          m_game(m_engine, Outside(setup), setup.firstScene) {
        m_network.SetOnline(setup.isOnline);
        if (!setup.asksForNotifications) m_engine.GetPreferences().Set("NotificationPermissionsPopupSeen", 1);
        if (setup.acceptsTerms) qa::TermsAcceptor::AddTo(m_engine.GetStage());
    }

    engine::Engine& Engine() { return m_engine; }
    stand_ins::DirectDoor& Network() { return m_network; }
    stand_ins::StandInDevice& Device() { return m_device; }

    template <class Condition>
    bool RunUntil(Condition condition, int frames = 1500) {
        for (; frames > 0 && !condition(); --frames) RunFrame();
        return frames > 0;
    }
    void RunFrame() {
        m_clock.Advance(engine::TimeSpan::Seconds(m_frameSeconds));
        m_engine.RunFrame(m_frameSeconds);
        if (m_withholdsShards) WithholdShards();
        if (m_afterFrame) m_afterFrame();
    }

    // The player presses the phone's home button, and later comes back. The game is told that it loses the focus and that it is
    // paused, as by a phone.
    void PutAway() { TellOfPause(true); }
    void BringBack() { TellOfPause(false); }
    // Lets time pass in which the game does nothing, as while the phone sleeps.
    void Sleep(engine::TimeSpan time) { m_clock.Sleep(time); }

    // The services of the level's scene, which must be running.
    match_scene::MatchGameSceneServices& Level() { return match_scene::MatchGameSceneMono::Instance()->Services(); }
    // The player's account, once the game has started.
    account::GameAccount& Account() { return *framework::AppMono::Service<account::GameAccountService>()->ActiveAccount(); }
    int Count(account::InventoryTypeEnum type) { return Account().Inventory().GetQuantity(type); }
    // Sets and saves a quantity of the player's, as if he had earned it.
    void Set(account::InventoryTypeEnum type, int quantity) {
        Account().Inventory().SetQuantity(type, quantity, {account::CurrencyChangeReason::Award, "test", 1});
        Account().SaveOnDevice();
    }

    // Runs until the player can swap pieces in a level.
    bool WaitForLevel() {
        return RunUntil([this] {
            return match_scene::MatchGameSceneMono::Instance() && Level().sessionService &&
                   Level().sessionService->IsActiveMode(match_scene::ZELKMatchGameSessionModeEnum::OpenPlay) &&
                   Level().sessionService->Session().GridHasSettled();
        });
    }
    void ReachObjectives() { Level().sessionService->Session().Objectives().CompleteAllObjectives(); }
    // Opens a popup over the level.
    template <class State>
    void Push() {
        match_scene::MatchGameSceneMono::Instance()->GetFlowStack().Push(Level().life->New<State>(Level()));
    }
    void UseUpMoves() { Level().sessionService->Session().SetMoves(0); }

    // Waits until the player can press the button, and presses it. False when it doesn't come.
    bool Press(std::string_view name) {
        if (!RunUntil([&] { return qa::TryPressFIButtonInSceneByID(m_engine.GetStage(), name); })) return false;
        RunFrame();
        return true;
    }

    // Waits for a button on a stand-in's sheet, such as the store's, and presses it. False when it doesn't come.
    bool Choose(std::string_view outcome) {
        for (int frames = 0; frames < 1500; ++frames, RunFrame()) {
            for (engine::Button* button : m_engine.GetStage().FindAll<engine::Button>()) {
                if (button->Object().Name() != outcome) continue;
                button->Click();
                return true;
            }
        }
        return false;
    }

private:
    void TellOfPause(bool isPaused) {
        m_engine.GetInput().Send({.kind = engine::InputKind::Focus, .number = !isPaused});
        m_engine.GetInput().Send({.kind = engine::InputKind::Pause, .number = isPaused});
        RunFrame();
    }

    // Takes shards out of the configuration, by a value that overrides the built-in experiment that gives them.
    static void WithholdShards() {
        using enum config::GameConfigurationBoolEnum;
        const auto app = framework::AppMono::Instance();
        if (const auto configuration = app ? app->GetServiceManager().GetService<config::GameConfigurationService>() : nullptr)
            configuration->AddOverride(
                {.Name = "NoShards", .Priority = 2, .Bools = {{ShardSystemEnabled, false}, {SocialTransactionLogEnabled, false}}});
    }

    bootstrap::OutsideWorld Outside(const DeviceSetup& setup) {
        bootstrap::OutsideWorld outside{.reachability = setup.loopback, .notificationPermission = m_device.notificationPermission};
        outside.store = m_device.store;
        outside.analyticsPlatforms = m_device.analytics.Platforms();
        outside.analyticsPlatforms.installerName = setup.installerName;
        outside.analyticsPlatforms.isStoreInstall = setup.isStoreInstall;
        outside.systemBrowser = m_device.browser;
        outside.authBrowser = m_device.browser;
        outside.webViews = m_device.browser;
        outside.facebook = m_device.facebook;
        if (setup.hasAdverts) outside.mediationSdk = m_device.adverts;
        m_device.adverts.outcome = setup.advertOutcome;
        outside.advertisingId = m_device.adverts;
        outside.skipsTutorial = !setup.hasTutorial;
        outside.helpDesk = m_device.helpDesk;
        outside.storeRatings = m_device.storeRatings;
        if (setup.loopback) return outside;
        outside.httpTransport = m_network;
        m_device.browser.UseNetwork(m_network);
        outside.webSocketFactory = m_network;
        outside.reachability = m_network;
        return outside;
    }

    FakeClock m_ownClock;
    FakeClock& m_clock;
    const float m_frameSeconds;
    const bool m_withholdsShards;
    const std::function<void()> m_afterFrame;
    stand_ins::Server m_ownServer;
    stand_ins::DirectDoor m_network;
    engine::Engine m_engine;
    stand_ins::StandInDevice m_device;
    bootstrap::Game m_game;
};
