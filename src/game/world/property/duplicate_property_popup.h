#pragma once

#include <memory>

#include "game/framework/world_flow_bases.h"
#include "game/world/property/deed_card.h"

namespace presentation {
class EngineEventAnimationTimelineListener;
class ProgressBarMono;
}  // namespace presentation

namespace world {

// Tells a player who has got a deed a second time how many more of those make a new one. The popup goes by itself.
class FSDuplicateProperty : public framework::Screen<FSWorldTileBase, class FMDuplicateProperty, class FVDuplicateProperty> {
public:
    // Make the state when the duplicate has been counted, and before a full set is traded in.
    FSDuplicateProperty(WorldSceneServices& services, const board::IPropertyTileInfo& tile);

protected:
    void StateEntry_Attaching() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage&) override { return ProcessResult::OK_Ignored; }

private:
    const board::IPropertyTileInfo& m_propertyTile;
    const int m_numberDuplicates;
    float m_countdownTimer = 0;
};

class FMDuplicateProperty : public FMWorldBase {
public:
    float ConsumeDelay = 0;  // seconds that it stays
    engine::Ref<presentation::ProgressBarMono> DuplicateProgressBar;
    engine::Ref<presentation::EngineEventAnimationTimelineListener> ProgressBarStartAnimEvent;
    engine::Ref<ConfigurableDeedCardMono> PropertyDeedCardMono;
    engine::Shared<DeedCardConfigurationSO> DeedCardConfiguration;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

}  // namespace world
