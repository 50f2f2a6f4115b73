#include "game/world/flow/tile_action_feature_junction.h"

#include "engine/base/life.h"
#include "game/account/game_account_service.h"
#include "game/board/board_info.h"
#include "game/world/property/property_feature_junction.h"
#include "kit/presentation/flow/feature_schedule.h"

namespace world {

framework::FSFeatureJunction& TileActionFeatureJunction::Create(WorldSceneServices& services,
                                                                engine::Maybe<const board::ITileInfo> currentTileInfo, std::string context,
                                                                bool saveLocal, bool saveRemote) {
    auto& junction = services.life->New<TileActionFeatureJunction>(services, currentTileInfo, std::move(context), saveLocal, saveRemote);
    junction.RebuildFeatures();
    return services.life->New<framework::FSFeatureJunction>(junction);
}

engine::Maybe<framework::FlowState> TileActionFeatureJunction::TryCreatePassingFlow(WorldSceneServices&, const board::ITileInfo&) {
    return {};
}

TileActionFeatureJunction::TileActionFeatureJunction(WorldSceneServices& services, engine::Maybe<const board::ITileInfo> currentTileInfo,
                                                     std::string context, bool saveLocal, bool saveRemote)
    : m_services(services),
      m_currentTileInfo(currentTileInfo),
      m_context(std::move(context)),
      m_saveLocal(saveLocal),
      m_saveRemote(saveRemote) {
    m_exitFeature = std::make_shared<framework::PopFlowFeature>(0);
}

void TileActionFeatureJunction::RebuildFeatures() {
    m_featureQueue.Clear();
    if (!m_currentTileInfo) return;
    using enum board::TileTypeEnum;
    switch (m_currentTileInfo->Type()) {
        case Property:
            AddToFeatureQueue(*PropertyTileFeatureJunctionFactory::TryCreate(m_services, *m_currentTileInfo, m_context), 1);
            break;
        case Chance: break;
        case TreasureCrate: break;
        case Go: break;
        case Jail: break;
        case JustVisiting: break;
        case Utility: break;
        case Railway: break;
        case FreeParking: break;
        case Tax: break;
    }
}

void TileActionFeatureJunction::AddToFeatureQueue(framework::FlowState& flowState, int priority) {
    m_featureQueue.Add(std::make_shared<presentation::GeneralFlowStateFeature>(flowState, priority));
}

void TileActionFeatureJunction::OnExit() {
    if (m_saveLocal || m_saveRemote) m_services.accountService->RequestSaveOnActiveAccount(m_saveLocal, m_saveRemote);
}

}  // namespace world
