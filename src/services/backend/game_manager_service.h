#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/waits.h"
#include "kit/foundation/service_manager.h"
#include "services/backend/core/contracts.h"

namespace clans {
class GMChatService;
class GMClanService;
class GMModerationService;
}  // namespace clans

namespace dlc {
class GMClientSettingsService;
class GMGameDLCService;
}  // namespace dlc

namespace engine {
class IDeviceClock;
}

namespace foundation {
class DataStoreManager;
class IFileSystem;
class IResourceLoader;
class StagedFileSystem;
enum class StoreVendor;
}  // namespace foundation

namespace framework {
class ITimeProvider;
}

namespace inventory {
class GMGiftService;
class GmGiveawayService;
class GmIapService;
class GMInventoryService;
class GmPromoCodeService;
}  // namespace inventory

namespace multiplayer {
class IGMMatchmakingService;
class IGMSharedStateService;
}  // namespace multiplayer
namespace remote_testing {
class GmRemoteTestingConnector;
}
namespace settings {
class IConnectivityService;
}

namespace backend {

struct AuthData;
class AuthDataStore;
struct GetRelinkingPlayersResult;
class GMClansLeaderboardsService;
class GMConsentService;
class GmConsentUrlService;
class GMLeaderboardService;
class GMLeaguesService;
class GMPlayerDevicesService;
class GMPlayerProfileService;
class GMPlayerService;
class GMPlayerStateService;
class GmSecretService;
class GMSocialService;
class IHttpRequestProvider;
class ISessionAuthFactory;
class IWebSocketFactory;
struct LoginResponseModel;
class PlayerSession;
class ResponseLinks;
class ServiceBase;

// What the backend client is made with. All of it outlives the client.
struct GameManagerSetup {
    const IGMConfigProvider& config;
    settings::IConnectivityService& connectivity;
    const framework::ITimeProvider& time;
    const engine::IDeviceClock& clock;
    IHttpRequestProvider& requestProvider;
    const ISessionAuthFactory& sessionAuthFactory;
    std::string baseDomain;
    // The two file systems keep the credentials, without which the player can't log in again. A write returns only when it has
    // reached the device.
    foundation::IFileSystem& fileSystem;
    foundation::IFileSystem& encryptedFileSystem;
    // The next two keep the player's data in the same folder. Saves during play don't wait for the device.
    foundation::DataStoreManager& savedGames;
    foundation::StagedFileSystem& savedGameFiles;
    const foundation::IResourceLoader& resources;
    IWebSocketFactory& webSockets;
    foundation::StoreVendor storeVendor{};
};

// Says whether the client may connect online; it is asked before each attempt. A test tool may replace it, to hold connects back.
class ConnectTestController {
public:
    virtual ~ConnectTestController() = default;
    virtual bool AllowConnect() const { return true; }
};

// The backend client: this device's player and session, and one service for each area of the backend. No operation fails
// because of the backend; its result says what happened.
class GameManagerService : public foundation::IService, public IContentEngineGmSdk, public IUserIdEventGenerator, public engine::Living {
public:
    explicit GameManagerService(GameManagerSetup setup);
    ~GameManagerService() override;

    // Logs a new device in or renews the stored session, and reads the player. Whatever else happens leaves the client offline,
    // with the player that the device knows.
    engine::Task<ResponseType> Connect(bool forceOfflineMode = false) { return Connect(forceOfflineMode, {}); }
    void EnterOfflineMode();
    engine::Listeners<ResponseType> OnConnectResult;
    void SetConnectTestController(std::unique_ptr<ConnectTestController> gate) { m_connectTestController = std::move(gate); }

    std::string Id() const override;
    std::string DeviceId() const;
    bool IsOffline() const override;
    bool Authenticated() const override;
    bool AuthenticatedAndOnline() const override;
    PlayerLife& Player() const override;
    std::string HttpDomain() const;
    const IGMConfigProvider& GetConfigProvider() const override { return m_setup.config; }

    engine::Listeners<const std::string&> OnIdChanged;
    void RegisterUserIdEventConsumer(IUserIdEventConsumer& consumer) override;
    void UnregisterUserIdEventConsumer(IUserIdEventConsumer& consumer) override { m_userIdConsumers.Remove(&consumer); }

    GMPlayerService& PlayerService() { return *m_playerService; }
    GMPlayerDevicesService& PlayerDevicesService() { return *m_playerDevicesService; }
    GMPlayerStateService& PlayerStateService() { return *m_playerStateService; }
    GMPlayerProfileService& PlayerProfileService() { return *m_playerProfileService; }
    GMConsentService& ConsentService() { return *m_consentService; }
    GmSecretService& SecretService() { return *m_secretService; }
    GmConsentUrlService& ConsentUrlService() { return *m_consentUrlService; }
    GMSocialService& SocialService() { return *m_socialService; }
    GMLeaderboardService& LeaderboardService() { return *m_leaderboardService; }
    GMClansLeaderboardsService& ClansLeaderboardsService() { return *m_clansLeaderboardsService; }
    GMLeaguesService& LeaguesService() { return *m_leaguesService; }
    inventory::GMInventoryService& InventoryService() { return *m_inventoryService; }
    dlc::GMClientSettingsService& ClientSettingsService() { return *m_clientSettingsService; }
    dlc::GMGameDLCService& GameDLCService() { return *m_gameDLCService; }
    dlc::GmContentEngineService& ContentEngineService() override { return *m_contentEngineService; }
    clans::GMClanService& ClanService() { return *m_clanService; }
    clans::GMModerationService& ModerationService() { return *m_moderationService; }
    clans::GMChatService& ChatService() { return *m_chatService; }
    inventory::GmIapService& IapService() { return *m_iapService; }
    inventory::GMGiftService& GiftService() { return *m_giftService; }
    inventory::GmPromoCodeService& PromoCodeService() { return *m_promoCodeService; }
    inventory::GmGiveawayService& GiveawayService() { return *m_giveawayService; }
    multiplayer::IGMMatchmakingService& MatchmakingService() { return *m_matchmakingService; }
    multiplayer::IGMSharedStateService& SharedStateService() { return *m_sharedStateService; }
    remote_testing::GmRemoteTestingConnector& RemoteTestingConnector() { return *m_remoteTestingConnector; }

    // Where all services send their requests.
    IHttpRequestProvider& RequestProvider() const { return m_setup.requestProvider; }

    // What the services of the areas build on.
    PlayerSession& Session() { return *m_session; }
    ServiceBase& Base();
    AuthDataStore& Credentials() const { return *m_authData; }

    // A session beside this device's own, to act as the player who has just logged in. It is never renewed.
    std::unique_ptr<PlayerSession> OpenSession(const LoginResponseModel& login);
    // Makes the device another player. Unless the connect succeeds, the device stays exactly as it was. `takeOverData` is called in
    // the same step as the change, so that one player is never seen with the other's data.
    engine::Task<ResponseType> AssumePlayer(AuthData player, std::function<void()> takeOverData);
    // Two functions for `takeOverData`: in the first the services take over the other player's data, in the second they give that
    // player their own.
    void SwitchPlayerServiceStatesWithRemote(const GetRelinkingPlayersResult& relink);
    // The task ends when this device's game and inventory have been sent as the other player's: a save before that would meet them
    // as a conflict.
    engine::Task<> SwitchPlayerServiceStatesWithLocalKeepGmId(const GetRelinkingPlayersResult& relink);
    // Makes the device another player and forgets the data that it holds.
    engine::Task<> SwitchPlayer(std::string playerId, std::string sessionId, std::string sessionSecret);
    // Leaves the device as a new one. The caller connects again.
    void Reset();

    // Fetches the player's secret and the consent page's address, where they are missing.
    engine::Task<> Refresh();

private:
    engine::Task<ResponseType> Connect(bool forceOfflineMode, std::function<void()> whenPlayerIsRead);
    engine::Task<ResponseType> ConnectOnline(std::function<void()> whenPlayerIsRead);
    engine::Task<std::optional<ResponseLinks>> ReadPlayer();
    engine::Task<> TellOfFormerPlayer();
    engine::Task<ResponseType> PerformFirstLaunch();
    engine::Task<ResponseType> FetchNewAccessToken();
    void AddSessionRoute();
    void AnnounceId(UserIdEventType eventType);
    // Makes a change of players atomic: if the game ends in between, the device holds either the one player or the other, never
    // parts of both. False when it has no room for both.
    bool TryChangePlayer(const std::string& formerId, const std::function<void()>& change);

    const GameManagerSetup m_setup;
    const std::unique_ptr<foundation::DataStoreManager> m_credentialRecords;
    const std::unique_ptr<AuthDataStore> m_authData;
    const std::unique_ptr<PlayerSession> m_session;
    engine::List<IUserIdEventConsumer*> m_userIdConsumers;
    engine::TaskLock m_connecting;
    std::unique_ptr<ConnectTestController> m_connectTestController = std::make_unique<ConnectTestController>();

    std::unique_ptr<GmSecretService> m_secretService;
    std::unique_ptr<GmConsentUrlService> m_consentUrlService;
    std::unique_ptr<GMPlayerService> m_playerService;
    std::unique_ptr<inventory::GMInventoryService> m_inventoryService;
    std::unique_ptr<GMConsentService> m_consentService;
    std::unique_ptr<GMPlayerStateService> m_playerStateService;
    std::unique_ptr<GMPlayerProfileService> m_playerProfileService;
    std::unique_ptr<GMSocialService> m_socialService;
    std::unique_ptr<GMLeaderboardService> m_leaderboardService;
    std::unique_ptr<GMClansLeaderboardsService> m_clansLeaderboardsService;
    std::unique_ptr<GMLeaguesService> m_leaguesService;
    std::unique_ptr<dlc::GMClientSettingsService> m_clientSettingsService;
    std::unique_ptr<dlc::GMGameDLCService> m_gameDLCService;
    std::unique_ptr<dlc::GmContentEngineService> m_contentEngineService;
    std::unique_ptr<GMPlayerDevicesService> m_playerDevicesService;
    std::unique_ptr<inventory::GMGiftService> m_giftService;
    std::unique_ptr<clans::GMClanService> m_clanService;
    std::unique_ptr<clans::GMModerationService> m_moderationService;
    std::unique_ptr<clans::GMChatService> m_chatService;
    std::unique_ptr<inventory::GmIapService> m_iapService;
    std::unique_ptr<inventory::GmPromoCodeService> m_promoCodeService;
    std::unique_ptr<inventory::GmGiveawayService> m_giveawayService;
    std::unique_ptr<multiplayer::IGMMatchmakingService> m_matchmakingService;
    std::unique_ptr<multiplayer::IGMSharedStateService> m_sharedStateService;
    std::unique_ptr<remote_testing::GmRemoteTestingConnector> m_remoteTestingConnector;
};

}  // namespace backend
