/*
 * Fills the framework's tables with the game's kinds of event: for a kind, a factory under its
 * TypeAndVersion, a view component with its proxy and, where it keeps progress, a type of saved
 * data. The factories run later, when an event is made, and fetch the app's services then. Screens
 * reach an event as builders, which cast the event back to its own kind when they run. A proxy
 * that uses cached pictures and texts gets a cache from m_eventSpriteCaches, found by the event's
 * id.
 */
#include "game/events/events_registrar.h"

#include "engine/app/engine.h"
#include "engine/draw/drawing.h"
#include "game/events/board_collection/board_collection_medallion.h"
#include "game/events/board_collection/board_collection_reward_popup.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/events/core/level_event.h"
#include "game/events/core/theming_event.h"
#include "game/events/dig/minigame_dig_medallion.h"
#include "game/events/end_of_content/end_of_content_medallion.h"
#include "game/events/end_of_content/end_of_content_popups.h"
#include "game/events/multiplier/multiplier_medallion.h"
#include "game/events/multiplier/multiplier_popups.h"
#include "game/events/offers/chain_offer_medallion.h"
#include "game/events/offers/chain_offer_popups.h"
#include "game/events/offers/dynamic_offer_event.h"
#include "game/events/picture_reveal/picture_reveal_medallion.h"
#include "game/events/picture_reveal/picture_reveal_popups.h"
#include "game/events/race/race_medallion.h"
#include "game/events/race/race_popups.h"
#include "game/events/reward_track/reward_track_medallion.h"
#include "game/events/reward_track/reward_track_popups.h"
#include "game/hud/world_hud_view.h"
#include "game/sweepstakes/event/sweep_stake_gmc_event.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "kit/framework/services/service_manager.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/shop/sales_service.h"
#include "rules/shop/shop_service.h"
#include "services/leaderboards/leaderboards_service.h"

namespace events {

// Registers View and, under the same type, the way to make its proxy. Because that way leads
// through CreateComponentProxyAndTrySetSpriteCache, a kind whose proxy uses a cache gets one
// without further code. The lambda holds this, so the registrar must live as long as the table can
// call it.
template <class View, class Proxy>
void EventsRegistrar::RegisterView() {
    m_types.Components.Register<View>();
    m_types.Proxies.Register<View>([this](Event& event) {
        return CreateComponentProxyAndTrySetSpriteCache(event, [](Event& parent) { return std::make_unique<Proxy>(parent); });
    });
}

// T must already be with the service manager, since the result is dereferenced at once. The calls
// therefore belong inside the factories, not directly in the Register functions, which may run
// before the service exists.
template <class T>
T& EventsRegistrar::AppService() const {
    return *m_appServices.GetService<T>();
}

// Gathered afresh at each call, so it has the same condition as AppService: the three services
// must exist by then.
LevelEventServices EventsRegistrar::GameServices() const {
    return {AppService<GameBrisaEventService>().GameDataModelProvider(), AppService<account::MatchGameManagerService>(),
            AppService<account::WinStreakService>()};
}

// The caches go first, so that proxies made after a new registration don't get pictures kept from
// before. The tables in m_types aren't emptied here; Init does that. The headers are asked for
// last, because they have to cover the kinds registered above.
std::string EventsRegistrar::RegisterEvents() {
    m_eventSpriteCaches.Clear();
    RegisterRewardTrack();
    RegisterSweepStake();
    RegisterMultiplierLeaderboard();
    RegisterCompetitiveBurst();
    RegisterBoardCollection();
    RegisterPictureReveal();
    RegisterEndOfContent();
    RegisterChainOffer();
    RegisterMinigameDig();
    RegisterDynamicOffer();
    RegisterTheming();
    return m_types.Events.GetEventAcceptHeaders();
}

// Needs nothing of the registrar, hence static. The HUD takes ownership of the kinds. An event
// with a medallion has to be added here as well as in RegisterEvents; sweepstakes, theming and
// dynamic offers are registered there but add none here.
void EventsRegistrar::AddMedallionKinds(hud::WorldHUDView& hud) {
    hud.AddEventMedallionKind(std::make_unique<ChainOfferMedallionKind>());
    hud.AddEventMedallionKind(std::make_unique<RewardTrackMedallionKind>());
    hud.AddEventMedallionKind(std::make_unique<BoardCollectionMedallionKind>());
    hud.AddEventMedallionKind(std::make_unique<PictureRevealMedallionKind>());
    hud.AddEventMedallionKind(std::make_unique<MinigameDigMedallionKind>());
    hud.AddEventMedallionKind(std::make_unique<MultiplierLeaderboardMedallionKind>());
    hud.AddEventMedallionKind(std::make_unique<CompetitiveBurstMedallionKind>());
    hud.AddEventMedallionKind(std::make_unique<EndOfContentMedallionKind>());
}

void EventsRegistrar::RegisterRewardTrack() {
    // The builder captures nothing and works on what it is handed. The cast is to a reference, so
    // an event of another kind throws std::bad_cast instead of giving null: a builder may be given
    // only to the kind it names. New returns a reference, and its address becomes the Maybe.
    const WorldSceneEventStateBuilder introduction([](world::WorldSceneServices& services, Event& event) {
        return &services.life->New<FSRewardTrackIntroPopup>(services, dynamic_cast<RewardTrackEvent&>(event),
                                                            /*shouldReturnToTierPopup*/ false);
    });
    // The builder is captured by value, since the local one is gone when the factory runs. The
    // captured this gives access to the services at that time.
    m_types.Events.Register(RewardTrackEvent::TypeAndVersion, [this, introduction](EventService& service) {
        return std::make_shared<RewardTrackEvent>(service, GameServices(), introduction, AppService<account::RewardHandler>());
    });
    RegisterView<RewardTrackEventComponentView, RewardTrackEventComponentProxy>();
    m_types.SavedData.Register<RewardTrackEventSaveData>();
}

void EventsRegistrar::RegisterBoardCollection() {
    const WorldSceneEventStateBuilder introduction([](world::WorldSceneServices& services, Event& event) {
        return &services.life->New<FSBoardCollectionEventStartPopup>(services, dynamic_cast<BoardCollectionEvent&>(event),
                                                                     /*canReturnToRewardPopup*/ false);
    });
    const WorldSceneEventStateBuilder conclusion([](world::WorldSceneServices& services, Event& event) {
        return &services.life->New<FSBoardCollectionEventConclusion>(services, dynamic_cast<BoardCollectionEvent&>(event));
    });
    // Both builders are copied into the factory, and this is named beside the = to show that the
    // registrar itself is captured by pointer, not copied.
    m_types.Events.Register(BoardCollectionEvent::TypeAndVersion, [=, this](EventService& service) {
        // Reached through the drawing in the event service's setup, whereas CompetitiveBurst takes
        // the random source from m_engine. It is held as a reference, so no separate sequence of
        // numbers is started here.
        engine::Random& random = service.Setup().drawing.GetEngine().Random();
        return std::make_shared<BoardCollectionEvent>(service, GameServices(), introduction, conclusion, random);
    });
    RegisterView<BoardCollectionEventComponentView, BoardCollectionEventComponentProxy>();
    m_types.SavedData.Register<BoardCollectionEventSaveData>();
}

void EventsRegistrar::RegisterPictureReveal() {
    const WorldSceneEventStateBuilder introduction([](world::WorldSceneServices& services, Event& event) {
        return &services.life->New<FSPictureRevealStartPopup>(services, dynamic_cast<PictureRevealEvent&>(event));
    });
    m_types.Events.Register(PictureRevealEvent::TypeAndVersion, [this, introduction](EventService& service) {
        // Links the event's collectible id with one inventory type of the account. A handler is
        // made anew for each event and moved into it, so two events don't share one.
        GameInventoryEventCurrencyHandler waitingTokens(AppService<account::GameAccountService>(),
                                                        PictureRevealEvent::k_progressCollectibleId,
                                                        account::InventoryTypeEnum::PictureRevealToken);
        return std::make_shared<PictureRevealEvent>(service, GameServices(), introduction, std::move(waitingTokens));
    });
    RegisterView<PictureRevealEventComponentView, PictureRevealEventComponentProxy>();
    m_types.SavedData.Register<PictureRevealEventSaveData>();
}

void EventsRegistrar::RegisterMinigameDig() {
    // No builder is passed, so this kind gets no screen from the registrar to introduce or
    // conclude itself with.
    m_types.Events.Register(MinigameDigEvent::TypeAndVersion, [this](EventService& service) {
        GameInventoryEventCurrencyHandler waitingTokens(AppService<account::GameAccountService>(),
                                                        MinigameDigEvent::k_progressCollectibleId,
                                                        account::InventoryTypeEnum::MinigameDigToken);
        return std::make_shared<MinigameDigEvent>(service, GameServices(), std::move(waitingTokens));
    });
    RegisterView<MinigameDigEventComponentView, MinigameDigEventComponentProxy>();
    m_types.SavedData.Register<MinigameDigEventSaveData>();
}

void EventsRegistrar::RegisterSweepStake() {
    using sweepstakes::SweepStakeGMCEvent;
    m_types.Events.Register(SweepStakeGMCEvent::TypeAndVersion, [this](EventService& service) {
        // Passed as a function and not as a bool, so that the event can ask again when
        // availability changes during its life. It holds this, so the event may call it only while
        // the registrar exists.
        const auto isOpenToPlayer = [this] {
            return AppService<sweepstakes::SweepStakeService>().SweepStakeAvailabilityController().Available();
        };
        return std::make_shared<SweepStakeGMCEvent>(service, isOpenToPlayer);
    });
    // No saved data is registered for this kind, nor for theming and dynamic offers.
    RegisterView<sweepstakes::SweepStakeEventComponentView, sweepstakes::SweepStakeEventComponentProxy>();
}

void EventsRegistrar::RegisterTheming() {
    // The event service is all that this kind needs, so the factory captures nothing and doesn't
    // depend on the registrar's life.
    m_types.Events.Register(ThemingEvent::TypeAndVersion, [](EventService& service) { return std::make_shared<ThemingEvent>(service); });
    RegisterView<ThemingEventComponentView, ThemingEventComponentProxy>();
}

void EventsRegistrar::RegisterChainOffer() {
    // The interaction context is fixed to the automatic popup of the home screen. A popup that the
    // player opens himself needs its own call with another context, or it would be counted as this
    // one.
    const WorldSceneEventStateBuilder mainPopup([](world::WorldSceneServices& services, Event& event) {
        return &services.life->New<FSChainOfferMainPopup>(services, dynamic_cast<ChainOfferEvent&>(event),
                                                          analytics::EventInteractionContext::HomeScreenAutoPopup);
    });
    m_types.Events.Register(ChainOfferEvent::TypeAndVersion, [this, mainPopup](EventService& service) {
        // Just the game data is used from the bundle, but GameServices fetches the match game
        // manager and the win streak as well, so these have to exist here too.
        return std::make_shared<ChainOfferEvent>(service, GameServices().gameData, AppService<shop::SalesService>(),
                                                 AppService<shop::ShopService>(), mainPopup);
    });
    RegisterView<ChainOfferEventComponentView, ChainOfferEventComponentProxy>();
    m_types.SavedData.Register<ChainOfferEventSaveData>();
}

void EventsRegistrar::RegisterDynamicOffer() {
    m_types.Events.Register(DynamicOfferEvent::TypeAndVersion,
                            [](EventService& service) { return std::make_shared<DynamicOfferEvent>(service); });
    RegisterView<DynamicOfferEventComponentView, DynamicOfferEventComponentProxy>();
}

// Found through the static service manager and not through m_appServices. As with AppService, the
// result is dereferenced at once, so it is called inside the factories.
static leaderboards::LeaderboardsService& Leaderboards() { return *foundation::ServiceManager::Get<leaderboards::LeaderboardsService>(); }

void EventsRegistrar::RegisterMultiplierLeaderboard() {
    const WorldSceneEventStateBuilder introduction([](world::WorldSceneServices& services, Event& event) {
        return &services.life->New<FSMultiplierLeaderboardStartPopup>(services, StartPopupVariant::Start,
                                                                      dynamic_cast<MultiplierLeaderboardEvent&>(event));
    });
    // The return type is written out because the two branches return different popup types, from
    // which a lambda can't deduce one.
    const WorldSceneEventStateBuilder rewards([](world::WorldSceneServices& services, Event& event) -> engine::Maybe<framework::FlowState> {
        auto& cup = dynamic_cast<MultiplierLeaderboardEvent&>(event);
        // Asked when the screen is made, not when the event is. One builder thus serves both
        // cases: the end popup if the event allows it at that moment, otherwise the main popup.
        if (cup.CanShowEventEndPopup()) return services.life->New<FSMultiplierLeaderboardEndPopup>(services, cup);
        return services.life->New<FSMultiplierLeaderboardMainPopup>(services, cup);
    });
    m_types.Events.Register(MultiplierLeaderboardEvent::TypeAndVersion, [this, introduction, rewards](EventService& service) {
        return std::make_shared<MultiplierLeaderboardEvent>(service, GameServices(), introduction, rewards, Leaderboards());
    });
    RegisterView<MultiplierLeaderboardEventComponentView, MultiplierLeaderboardEventComponentProxy>();
    m_types.SavedData.Register<MultiplierLeaderboardEventSaveData>();
}

void EventsRegistrar::RegisterCompetitiveBurst() {
    const WorldSceneEventStateBuilder introduction([](world::WorldSceneServices& services, Event& event) {
        return &services.life->New<FSCompetitiveBurstEventStartPopup>(services, StartPopupVariant::Start, /*automatic*/ true,
                                                                      dynamic_cast<CompetitiveBurstEvent&>(event));
    });
    // Makes the popup for an ended race without asking whether the race has ended, unlike the
    // builder of the multiplier leaderboard. The event has to decide that before it uses the
    // builder.
    const WorldSceneEventStateBuilder result([](world::WorldSceneServices& services, Event& event) {
        return &services.life->New<FSCompetitiveBurstEventRaceEndedPopup>(services, dynamic_cast<CompetitiveBurstEvent&>(event));
    });
    m_types.Events.Register(CompetitiveBurstEvent::TypeAndVersion, [this, introduction, result](EventService& service) {
        return std::make_shared<CompetitiveBurstEvent>(service, GameServices(), introduction, result, Leaderboards(),
                                                       AppService<account::GameAccountService>(), m_engine.Random());
    });
    RegisterView<CompetitiveBurstEventComponentView, CompetitiveBurstEventComponentProxy>();
    m_types.SavedData.Register<CompetitiveBurstEventSaveData>();
}

void EventsRegistrar::RegisterEndOfContent() {
    const WorldSceneEventStateBuilder introduction([](world::WorldSceneServices& services, Event& event) {
        return &services.life->New<FSEndOfContentStartPopup>(services, StartPopupVariant::Start, dynamic_cast<EndOfContentEvent&>(event));
    });
    const WorldSceneEventStateBuilder conclusion([](world::WorldSceneServices& services, Event& event) {
        return &services.life->New<FSEndOfContentEndPopup>(services, dynamic_cast<EndOfContentEvent&>(event));
    });
    m_types.Events.Register(EndOfContentEvent::TypeAndVersion, [=, this](EventService& service) {
        // The values fill Services by position, so a change to its order must be made here too.
        // The main level library is reached when the event is made and must be available by then.
        const EndOfContentEvent::Services services{AppService<account::EndOfContentService>(), AppService<account::GameAccountService>(),
                                                   AppService<match_scene::LevelLibraryService>().MainLevelLibrary().Resources()};
        return std::make_shared<EndOfContentEvent>(service, GameServices(), introduction, conclusion, Leaderboards(), services);
    });
    RegisterView<EndOfContentEventComponentView, EndOfContentEventComponentProxy>();
    m_types.SavedData.Register<EndOfContentEventSaveData>();
}

// Assigns through the reference, so the framework's own tables are emptied. The factories in them
// hold this, so Init has to run before the registrar is destroyed. Events and proxies that were
// already made aren't touched.
void EventsRegistrar::Init() {
    m_types = {};
    m_eventSpriteCaches.Clear();
}

std::unique_ptr<ComponentProxy> EventsRegistrar::CreateComponentProxyAndTrySetSpriteCache(Event& event,
                                                                                          const ComponentProxyFactoryDelegate& create) {
    std::unique_ptr<ComponentProxy> proxy = create(event);
    // A proxy that isn't a cache user gives null here and is returned as it was made; so is a null
    // proxy. The cache can be set only after creation, because its key is read from the proxy.
    if (auto* const user = dynamic_cast<EventResourceCacheUser*>(proxy.get())) {
        user->SetResourceCache(GetSpriteCacheForKey(user->ResourceCacheUserKey()));
    }
    return proxy;
}

// Unused caches are removed only on a miss. A use count of 1 means that the map holds the last
// share. If "a" is unused and "b" is in use, asking for "a" returns the old cache with its
// contents, while asking for "c" drops "a", keeps "b" and adds "c".
std::shared_ptr<EventResourceCache> EventsRegistrar::GetSpriteCacheForKey(const std::string& key) {
    if (const auto* const present = m_eventSpriteCaches.Find(key)) return *present;
    // Removes caches that no event uses any more.
    m_eventSpriteCaches.RemoveIf([](const auto& cache) { return cache.second.use_count() == 1; });
    auto made = std::make_shared<EventResourceCache>(key);
    m_eventSpriteCaches.Set(key, made);
    return made;
}

}  // namespace events
