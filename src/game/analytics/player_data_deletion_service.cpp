#include "game/analytics/player_data_deletion_service.h"

#include "kit/framework/signals/signal_service.h"
#include "services/backend/game_manager_service.h"

namespace analytics {

PlayerDataDeletionService::PlayerDataDeletionService(framework::SignalService& signals) {
    signals.Subscribe<backend::ResponseType>(this, &PlayerDataDeletionService::OnDeferredGameManagerConnectionResultReceived);
}

void PlayerDataDeletionService::OnDeferredGameManagerConnectionResultReceived(const backend::ResponseType& result) {
    if (result == backend::ResponseType::OfflinePlayerDeleted) m_offlinePlayerDeleted = true;
}

}  // namespace analytics
