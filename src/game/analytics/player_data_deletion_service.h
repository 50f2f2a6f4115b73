#pragma once

#include "engine/base/living.h"
#include "kit/framework/services/service.h"

namespace backend {
enum class ResponseType;
}

namespace framework {
class SignalService;
}

namespace analytics {

// Follows the deletion of what the backend holds of the player.
class PlayerDataDeletionService : public engine::Living, public framework::IService {
public:
    explicit PlayerDataDeletionService(framework::SignalService& signals);

    // The backend has said, when it was connected, that it has deleted the player meanwhile.
    bool OfflinePlayerDeleted() const { return m_offlinePlayerDeleted; }

private:
    void OnDeferredGameManagerConnectionResultReceived(const backend::ResponseType& result);

    bool m_offlinePlayerDeleted = false;
};

}  // namespace analytics
