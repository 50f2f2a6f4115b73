#pragma once

#include "game/framework/flow_view_providers.h"
#include "game/framework/world_flow_bases.h"
#include "game/hud/bottom_bar_screen.h"

namespace account {
class ShardSystemService;
}

namespace world_ui {

// Whether shards are still to be explained: from when they are unlocked until the player first leaves their inventory.
bool IsShardTutorialDue(const account::ShardSystemService& shards);

class FMShardTutorialIntro : public world::FMArbitratedWorldPopup {
public:
    static constexpr const char* k_pouchIntroAnimationName = "ShardPouchIntro";
    static constexpr const char* k_pouchOutroAnimationName = "ShardPouchOutro";

    // Shows or hides the button. The code hides it before a clip, and the clip brings it back.
    void SetContinueButtonEnabled(bool isEnabled);
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<engine::SceneObject> m_continueButton;
};

// Takes the place of the inventory at the first visit: it tells what shards and pouches are, and gives the player one.
class FSShardTutorialIntro : public framework::Screen<world::FSWorldBase, FMShardTutorialIntro, class FVShardTutorialIntro>,
                             public hud::IBottomBarScreen {
public:
    static constexpr const char* k_continueTapDetected = "ContinueTapDetected";

    using Screen::Screen;

    std::string TabToFocus(std::string_view) const override;

protected:
    void StateEntry_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    enum class Step { PouchInformation, PouchIntroduction, Inventory };

    void OpenPouch();
    void OnPouchGiven();

    Step m_nextStep = Step::PouchInformation;
};

class FMShardsHowToPopup : public world::FMArbitratedWorldPopup {
public:
    static constexpr const char* k_casPath = "FEATURES/SHARDS/FMShardsHowToPopup.prefab";

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FSShardsHowToPopup
    : public framework::Screen<framework::Closable<world::FSWorldBase>, framework::LoadedWhenNeeded<FMShardsHowToPopup>> {
public:
    using Screen::Screen;
};

}  // namespace world_ui
