#pragma once

#include <memory>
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

    static AuthData FromLogin(const LoginResponseModel& login, const std::string& httpDomain);

    void Describe(engine::Fields& f);
    bool operator==(const AuthData&) const = default;
};

// The one copy of the credentials on the device, encrypted. Everybody reads and writes them here.
class AuthDataStore {
public:
    explicit AuthDataStore(foundation::IDataStoreManager& dataStoreManager);

    const AuthData& Get() const;
    // On the device when it returns.
    void Set(const AuthData& data);
    void Delete();

private:
    class Record;

    foundation::IDataStoreManager& m_dataStoreManager;
    std::shared_ptr<Record> m_record;
};

}  // namespace backend
