#pragma once

#include <optional>

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "kit/foundation/json.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/responses.h"

namespace backend {
class ServiceBase;
}

namespace dlc {

struct ClientSettingsModel : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.settings.setting.v1+json";

    engine::Value data;

    void Describe(engine::Fields& f);
};

// Reads a named block of settings from the backend, anew each time.
class GMClientSettingsService : public engine::Living {
public:
    // Raised after each answer: whether it is an error, and whether that says no more than that there is no such block.
    engine::Listeners<bool, bool> OnGet;

    GMClientSettingsService(backend::ServiceBase& serviceBase, const backend::IOnlineAuthenticator& onlineAuthenticator)
        : m_serviceBase(serviceBase), m_onlineAuthenticator(onlineAuthenticator) {}

    // Reads a block; none when the backend gives none. Fails when the block is no T.
    template <class T>
    engine::Task<std::optional<T>> Get(std::string settingsId) {
        co_return foundation::Json::Deserialize<std::optional<T>>(co_await GetData(std::move(settingsId)));
    }
    template <class T>
    engine::Task<std::optional<T>> Get(const std::string& settingsId, int version) {
        return Get<T>(settingsId + "?version=" + std::to_string(version));
    }

private:
    engine::Task<engine::Value> GetData(std::string settingsId);

    backend::ServiceBase& m_serviceBase;
    const backend::IOnlineAuthenticator& m_onlineAuthenticator;
};

}  // namespace dlc
