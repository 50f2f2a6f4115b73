#pragma once

#include "game/match_scene/match_flow_bases.h"
#include "game/world/world_flow_bases.h"
#include "game/world_ui/hud/bottom_bar_screen.h"
#include "game/world_ui/hud/world_hud_utils.h"

namespace shop {

// The shop, over whatever sent the player there. It has nothing to sell yet, and says so.
template <class SceneServicesType, class ShopMonoType>
class FSShopBase : public framework::FSCommonServicedBase<SceneServicesType> {
public:
    static constexpr const char* k_closeMessage = "Close";

    // The launch context tells analytics what the player was short of, and where.
    FSShopBase(SceneServicesType& services, std::string launchContext)
        : framework::FSCommonServicedBase<SceneServicesType>(services), m_launchContext(std::move(launchContext)) {
        this->m_viewProvider = std::make_unique<framework::FindMonoInSceneViewProvider<ShopMonoType>>(*services.stage);
    }

protected:
    using Base = framework::FSCommonServicedBase<SceneServicesType>;

    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return m_launchContext; }

    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override {
        if (message.AsString() != k_closeMessage) return Base::ProcessMessage(message);
        this->Stack()->Pop();
        return framework::IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }

private:
    const std::string m_launchContext;
};

class FMMatchGameShop : public framework::FMAnimated {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FMWorldShop : public world::FMWorldBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FSMatchGameShop : public FSShopBase<match_scene::MatchGameSceneServices, FMMatchGameShop> {
public:
    using FSShopBase::FSShopBase;
};

class FSWorldShop : public FSShopBase<world::WorldSceneServices, FMWorldShop>, public world_ui::IBottomBarScreen {
public:
    using FSShopBase::FSShopBase;

    std::string TabToFocus(std::string_view) const override { return world_ui::WorldHUDUtils::k_shopBtn; }
    bool FocusesHomeWhenDetaching() const override { return true; }
};

}  // namespace shop
