#pragma once

#include <string>
#include <vector>

namespace dlc {
class GmContentEngineService;
}

namespace backend {

class PlayerLife;

// How a connect, a session renewal or a social operation ended.
enum class ResponseType { Success, Offline, NetworkError, SessionUnrecoverable, UnprocessableEntity, ClientError, OfflinePlayerDeleted };

struct GmResponse {
    ResponseType response = ResponseType::Success;
    std::string message;
};

enum class VendorType { Windows, Android, Amazon, iOS };

// The platform's name at the backend.
inline std::string VendorToPlatformString(VendorType vendor) {
    return vendor == VendorType::iOS ? "ios" : vendor == VendorType::Amazon ? "amazon" : "android";
}

// What a game tells the backend about itself.
class IGMConfigProvider {
public:
    virtual ~IGMConfigProvider() = default;

    virtual std::string GameCode() const = 0;
    virtual std::string DefaultLanguage() const = 0;
    virtual std::vector<std::string> FallbackLanguages() const = 0;
    virtual VendorType Vendor() const = 0;
    virtual std::string ClientVersion() const = 0;
    virtual std::string Scale() const = 0;
};

// Who the player is at the backend, and whether a request can go out now.
class IOnlineAuthenticator {
public:
    virtual ~IOnlineAuthenticator() = default;

    // The player's id; empty before the first login.
    virtual std::string Id() const = 0;
    virtual bool AuthenticatedAndOnline() const = 0;
    // The time in which this device is the present player at the backend. Whatever is done on his behalf ends with it.
    virtual PlayerLife& Player() const = 0;
};

// What the content engine needs of the backend client.
class IContentEngineGmSdk : public IOnlineAuthenticator {
public:
    virtual bool IsOffline() const = 0;
    virtual bool Authenticated() const = 0;
    virtual const IGMConfigProvider& GetConfigProvider() const = 0;
    virtual dlc::GmContentEngineService& ContentEngineService() = 0;
};

enum class UserIdEventType { UserIdCreated, UserIdUpdated, UserIdSwitched, UserIdAlreadySet, None };

class IUserIdEventConsumer {
public:
    virtual ~IUserIdEventConsumer() = default;
    virtual void OnUserIdChanged(const std::string& playerId, UserIdEventType eventType) = 0;
};

// Tells its consumers who the player is. A consumer stays until it is unregistered; one that registers late hears of the present id
// at once.
class IUserIdEventGenerator {
public:
    virtual ~IUserIdEventGenerator() = default;
    virtual void RegisterUserIdEventConsumer(IUserIdEventConsumer& consumer) = 0;
    virtual void UnregisterUserIdEventConsumer(IUserIdEventConsumer& consumer) = 0;
};

// What was read of a player's data at the backend.
class IRemoteState {
public:
    virtual ~IRemoteState() = default;

    // Whether the read has failed. A 404 only says that the player has none.
    virtual bool WasNon404Error() const = 0;
    virtual bool IsNullData() const = 0;
};

}  // namespace backend
