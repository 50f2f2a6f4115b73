#pragma once

#include <fmt/format.h>
#include <memory>
#include <string>

#include "game/rewards/ceremonies/reward_ceremony.h"
#include "game/rewards/ceremonies/reward_popup.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/scene_view_providers.h"

namespace rewards {

// Finds the scene's one reward popup of a type. Two are an error.
template <std::derived_from<FMReward> T = FMReward>
class FindRewardPopupInSceneViewProvider : public framework::BaseFlowViewProvider {
public:
    FindRewardPopupInSceneViewProvider(engine::Stage& stage, RewardPopupType type) : m_stage(stage), m_type(type) {}

protected:
    virtual framework::FlowView& CreateFlowView(T& mono) { return mono.GetFlowView(); }

    void StartRequest() override {
        if (const auto mono = FindMono()) {
            m_status->CompleteWithView(CreateFlowView(*mono));
        } else {
            m_status->SetNotFoundError("Could not find object of type " + engine::FullTypeName(typeid(T)) + " in scene.");
        }
    }

private:
    engine::Maybe<T> FindMono() const {
        engine::List<T*> popups = m_stage.FindAll<T>();
        std::erase_if(popups, [this](const T* popup) { return !popup->IsCompatible(m_type); });
        if (popups.size() == 1) return popups.front();

        const std::string className = engine::FullTypeName(typeid(T));
        if (!popups.empty()) {
            foundation::LogUtils::ErrorLog(fmt::format("Found multiple ambiguous objects of type `{}` compatible with RewardPopupType `{}`",
                                                       className, engine::EnumName(m_type)));
        }
        foundation::LogUtils::WarningLog(
            fmt::format("Failed to find a {} compatible with RewardPopupType {}", className, engine::EnumName(m_type)));
        return {};
    }

    engine::Stage& m_stage;
    const RewardPopupType m_type;
};

inline RewardViewProviderFactory RewardPopupOfType(engine::Stage& stage, RewardPopupType type) {
    return [&stage, type] { return std::make_unique<FindRewardPopupInSceneViewProvider<>>(stage, type); };
}

}  // namespace rewards
