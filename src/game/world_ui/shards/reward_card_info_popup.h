#pragma once

#include <memory>

#include "game/framework/world_flow_bases.h"

namespace world_ui {

class FMRewardCardInfoPopup : public world::FMWorldBase {
public:
    world::WorldHUDBids ArbitrationPreferences;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Tells what pouches hold.
class FSRewardCardInfoPopup : public framework::Screen<framework::Closable<world::FSWorldBase>, FMRewardCardInfoPopup> {
public:
    using Screen::Screen;

protected:
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

// Makes the popup that tells what pouches hold, for every screen that shows a pouch; none unless the message asks for it.
struct RewardCardInfoPopupCreator {
    static constexpr const char* k_message = "FSRewardCardInfoPopup";

    static engine::Maybe<framework::FlowState> TryCreateRewardCardInfoPopup(const framework::IFlowMessage& message,
                                                                            world::WorldSceneServices& services);
};

}  // namespace world_ui
