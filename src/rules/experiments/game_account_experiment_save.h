#pragma once

#include <optional>
#include <string>

#include "kit/foundation/account/base_data.h"

namespace experiments {

// The groups that a player has been drawn into, as the account remembers them.
class GameAccountExperimentSave {
public:
    explicit GameAccountExperimentSave(foundation::IBufferedDataProvider& account) : m_gameAccount(account) {}

    std::optional<std::string> TryGetGroupForExperiment(const std::string& experiment) const {
        return m_gameAccount.Strings().TryGetValue(KeyOf(experiment));
    }
    void SetGroupForExperiment(const std::string& experiment, std::string group) {
        m_gameAccount.Strings().Set(KeyOf(experiment), std::move(group));
    }
    void ClearGroupForExperiment(const std::string& experiment) { m_gameAccount.Strings().TryRemove(KeyOf(experiment)); }

private:
    static std::string KeyOf(const std::string& experiment) { return "EXPE_" + experiment; }

    foundation::IBufferedDataProvider& m_gameAccount;
};

}  // namespace experiments
