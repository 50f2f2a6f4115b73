/*
 * Runs the whole app without a screen, so that tests can play on a real account and board.
 * HeadlessBoard starts the app, loads or creates the account, and keeps one HeadlessScene, which
 * wires the board's services to views that show nothing. The account and the app's services
 * outlive a scene, while the tile events, the board service and the card services are built anew
 * by LoadScene. Once it is set up, game time moves on in the frames that Step and Finish run.
 */
#pragma once

#include "engine/assets/assets.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game_on_device.h"
#include "kit/foundation/service_manager.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/account/reward_cards/board_reward_cards.h"
#include "rules/board/actions/board_action_service.h"
#include "rules/board/board_info_service.h"
#include "rules/board/cards/card_services.h"
#include "rules/board/rewards/board_complete_rewards.h"
#include "rules/board/rewards/deed_rewards.h"
#include "rules/board/rewards/free_parking_service.h"
#include "rules/board/still_views.h"
#include "rules/config/game_configuration_service.h"
#include "rules/config/game_feature_registry_service.h"
#include "rules/match_scene/levels/level_library.h"
#include "services/settings/remote_settings_service.h"

// Gives a reference into the running app, which keeps the ownership. The app must be up before a
// HeadlessScene is built, because the scene's members call this while they are initialised.
template <class T>
T& AppService() {
    return *framework::AppMono::Service<T>();
}

// All that the board's scene builds over the app, with views that show nothing.
struct HeadlessScene {
    explicit HeadlessScene(engine::Engine& engine) : engine(engine) {
        // The action service belongs to the app and outlives the scene, so each new scene has to
        // hand it its own tiles, pot and board service. Initialise comes last, when these links
        // are in place.
        actions.InitialiseTileInteraction(tiles);
        actions.SetFreeParkingService(pot);
        actions.SetBoardService(service);
        service.Initialise();
    }
    // Runs before the members are destroyed, so the service lets go while its views, tiles and
    // helpers still exist.
    ~HeadlessScene() { service.Release(); }

    // Comes first because members are initialised in the order they are declared, and services
    // below use this engine. In the same way, the views, tiles and helpers must stand above the
    // service that receives them.
    engine::Engine& engine;
    account::GameAccountService& accounts = AppService<account::GameAccountService>();
    board::BoardActionService& actions = AppService<board::BoardActionService>();
    StillViews views;
    board::TileInteractionListenerService tiles;
    const board::TileInitialiser initialiser{tiles};
    const board::BoardLocalisationHelper names{AppService<presentation::GameLocalisationService>().LocalisationManager()};
    const board::CurrentBoardInfoProvider current{accounts, AppService<board::BoardInfoService>(),
                                                  AppService<account::EndOfContentService>()};
    board::BoardService service{views.Views(),
                                {accounts, tiles, initialiser, actions, AppService<board::BoardInfoService>(), names,
                                 AppService<events::GameBrisaEventService>(), AppService<config::GameFeatureRegistryService>(), current,
                                 nullptr, AppService<config::BoardSettingsProviderService>(), engine.Random()}};
    board::FreeParkingService pot{accounts, service};

    const std::shared_ptr<board::BoardCardSettings> decks = engine.GetAssets().Load<board::BoardCardSettings>("WORLD/CARDS/Decks");
    const board::CardStrategyServices cardServices{service, accounts, AppService<account::BoardRewardCardDeckService>(),
                                                   AppService<account::RewardCardDeckService>(), AppService<framework::SignalService>()};
    board::ChanceCardService chance{decks->Chance, cardServices, engine.Random()};
    board::TreasureCrateCardService crates{decks->TreasureCrate, cardServices, engine.Random()};
    board::RailwayCardsService railways{decks->RailwayCardDecks, cardServices, engine.Random()};

    const board::DeedCardCollectionRewardsProviderService deedRewards{
        engine.GetAssets().Load<board::DeedCardCollectionRewardsSO>("Settings/DeedRewards"),
        engine.GetAssets().Load<board::DeedCardCollectionRewardsSO>("Settings/DeedRewardsEndOfContent"), current};
    const board::BoardCompleteRewardsProviderService completionRewards{*foundation::ServiceManager::Get<settings::RemoteSettingsService>(),
                                                                       accounts, current};
};

// The real app on a phone, with an account and its board, but without a screen.
class HeadlessBoard {
public:
    explicit HeadlessBoard(const TempFolder& phone) : m_game(phone, {.isOnline = false, .firstScene = "AppOnly"}) {
        m_game.RunFrame();
        AppService<match_scene::LevelLibraryService>().MainLevelLibrary().Initialise();
        // An account saved on the phone is taken up again, and only without one a new one begins.
        // Either must be there before LoadScene, which builds the board for it.
        if (!Accounts().TryLoadAccountLocal()) Accounts().CreateNewAccount();
        LoadScene();
    }

    engine::Engine& Engine() { return m_game.Engine(); }
    account::GameAccountService& Accounts() { return AppService<account::GameAccountService>(); }
    account::GameAccount& Account() { return Accounts().Account(); }
    int Count(account::InventoryTypeEnum type) { return Account().Inventory().GetQuantity(type); }
    void Set(account::InventoryTypeEnum type, int quantity) {
        Account().Inventory().SetQuantity(type, quantity, {account::CurrencyChangeReason::Purchase, "test", 1});
    }

    HeadlessScene& Scene() { return *m_scene; }
    board::BoardService& Service() { return m_scene->service; }
    const board::IBoardInfo& Info() { return *Service().CurrentBoardInfo(); }
    int TokenTile() { return Service().AvatarModel().TileId; }

    void LoadScene() {
        const auto decks = m_scene ? m_scene->decks : nullptr;  // kept, because reading the decks takes long
        // Destroys the old scene before it builds the new one, so references taken from Scene or
        // Service before this call must not be used after it.
        m_scene.emplace(Engine());
    }
    void PutTokenOn(int tile) {
        Account().PlayerToken().RecordPlayerTokenPosition(Info(), tile);
        LoadScene();
    }
    // Goes on as another player, who has never played. The seed sets the chance of all that follows.
    void NewPlayer(int seed) {
        Engine().Random().Seed(seed);
        Accounts().LinkAccount(std::make_shared<account::GameAccountData>()).Board().InitialiseBoard();
        LoadScene();
    }

    float secondsOfStep = 0.1f;
    void Step() { Engine().RunFrame(secondsOfStep); }
    template <class T>
    T Finish(engine::Task<T> task) {
        // At most 1000 frames, which at the usual 0.1 seconds are 100 seconds of the game, so a
        // walk that stays held can't keep this loop running.
        for (int step = 0; step < 1000 && !task.IsCompleted(); ++step) Step();
        return task.Result();
    }

private:
    // Declared before the scene, so that it is destroyed after it: the scene refers to the engine
    // and to the app's services.
    GameOnDevice m_game;
    std::optional<HeadlessScene> m_scene;
};
