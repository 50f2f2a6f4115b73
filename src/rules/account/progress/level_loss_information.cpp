#include "rules/account/progress/level_loss_information.h"

#include "engine/scene/scene_object.h"
#include "rules/config/game_feature_registry_service.h"

namespace account {

std::function<void(engine::SceneObject&)> LevelLossInformation::Showing(int quantity) {
    return [quantity](engine::SceneObject& copy) { copy.Find<IQuantityAtStakeView>()->Setup(quantity); };
}

std::vector<LevelLossInformation> LevelLossInformationProvider::GetLevelLossInformation() const {
    std::vector<LevelLossInformation> all;
    for (config::IGameFeature* feature : m_gameFeatureRegistryService.GameFeatures()) {
        auto* const provider = dynamic_cast<ILevelLossInformationProvider*>(feature);
        if (!provider) continue;
        if (auto information = provider->GetLevelLossInformation(m_levelParameters, m_eventProgressTracker)) all.push_back(*information);
    }
    return all;
}

}  // namespace account
