/*
 * Turns account data into JSON and back; a standard exception while reading is logged and answered
 * with false.
 */
#include "kit/foundation/account/game_account_base.h"

#include "kit/foundation/json_utils.h"

namespace foundation::detail {

std::string WriteAccountData(const BaseData& data) { return JsonUtils::ConvertToString(data); }

bool ReadAccountData(std::string_view json, BaseData& data) {
    try {
        const engine::Value value = engine::ParseJson(json);
        if (value.IsNull()) return false;
        // This may fail halfway with data partly filled, so TryDeserialize passes a new object and
        // adopts it only on true.
        Json::Populate(value, data);
        return true;
    } catch (const std::exception& error) {
        LogUtils::ExceptionLog(error);
        return false;
    }
}

}  // namespace foundation::detail
