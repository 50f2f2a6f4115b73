#pragma once

#include <memory>
#include <optional>
#include <string>

#include "kit/foundation/records/data_store_base.h"

namespace foundation {
class IDataStoreManager;
}

namespace backend {

struct LoginResponseModel;

// Who this device is at the backend, and how it proves that.
struct AuthData {
    std::string playerUrl;
    std::string playerId;
    std::string sessionId;
    std::string sessionSecret;
    std::string deviceId;
    std::string deviceSecret;
    bool facebookLinked = false;
    bool facebookLimitedLinked = false;
    bool appleLinked = false;
    bool playGamesLinked = false;
    bool zendryAuthLinked = false;
    std::string formerPlayerId;  // another player of the same person on this device, of which the backend hasn't been told yet

    static AuthData FromLogin(const LoginResponseModel& login, const std::string& httpDomain);

    void Describe(engine::Fields& f);
    bool operator==(const AuthData&) const = default;
};

// The one copy of the credentials on the device, encrypted. Everybody reads and writes them here.
class AuthDataStore {
public:
    explicit AuthDataStore(foundation::IDataStoreManager& dataStoreManager);

    const AuthData& Get() const;
    // Changes the credentials, on the device too when it returns.
    void Set(const AuthData& data);
    void Delete();

    // Uses another player's credentials for now. The device's own stay stored until KeepTried replaces them.
    void TryOut(AuthData other) { m_tried = std::move(other); }
    void KeepTried();
    void DropTried() { m_tried.reset(); }

private:
    class Record;

    foundation::IDataStoreManager& m_dataStoreManager;
    std::shared_ptr<Record> m_record;
    std::optional<AuthData> m_tried;
};

}  // namespace backend
