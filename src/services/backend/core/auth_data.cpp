#include "services/backend/core/auth_data.h"

#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"
#include "services/backend/core/session_models.h"

namespace backend {

class AuthDataStore::Record : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.GameManager.PersistentData.AuthData";

    AuthData data;

    void Describe(engine::Fields& f) override { data.Describe(f); }
};

AuthData AuthData::FromLogin(const LoginResponseModel& login, const std::string& httpDomain) {
    return {.playerUrl = httpDomain + "/players/" + login.playerId,
            .playerId = login.playerId,
            .sessionId = login.sessionId,
            .sessionSecret = login.sessionSecret,
            .deviceId = login.deviceId,
            .deviceSecret = login.deviceSecret};
}

void AuthData::Describe(engine::Fields& f) {
    f("PlayerUrl", playerUrl)("PlayerID", playerId)("SessionID", sessionId)("SessionSecret", sessionSecret);
    f("DeviceID", deviceId)("DeviceSecret", deviceSecret);
    f("FacebookLinked", facebookLinked)("FacebookLimitedLinked", facebookLimitedLinked)("AppleLinked", appleLinked);
    f("PlayGamesLinked", playGamesLinked)("ZendryAuthLinked", zendryAuthLinked)("FormerPlayerID", formerPlayerId);
}

AuthDataStore::AuthDataStore(foundation::IDataStoreManager& dataStoreManager)
    : m_dataStoreManager(dataStoreManager), m_record(dataStoreManager.RegisterDeviceStorage<Record>()) {}

const AuthData& AuthDataStore::Get() const { return m_tried ? *m_tried : m_record->data; }

void AuthDataStore::Set(const AuthData& data) {
    if (m_tried) return TryOut(data);
    if (data == m_record->data) return;
    m_record->data = data;
    m_dataStoreManager.Commit(*m_record);
}

void AuthDataStore::KeepTried() {
    if (m_tried) Set(*std::exchange(m_tried, {}));
}

void AuthDataStore::Delete() {
    m_tried.reset();
    m_dataStoreManager.Delete<Record>();
    m_record = m_dataStoreManager.RegisterDeviceStorage<Record>();
}

}  // namespace backend
