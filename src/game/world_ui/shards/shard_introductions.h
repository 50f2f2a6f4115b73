#pragma once

#include "game/world/flow/small_popups.h"
#include "game/world_ui/hud/bottom_bar_screen.h"

namespace account {
class ShardSystemService;
}

namespace world_ui {

// From when shards are unlocked until the player first leaves their inventory.
bool IsShardTutorialDue(const account::ShardSystemService& shards);

class FMShardTutorialIntro : public world::FMArbitratedWorldPopup {
public:
    static constexpr const char* k_pouchIntroAnimationName = "ShardPouchIntro";
    static constexpr const char* k_pouchOutroAnimationName = "ShardPouchOutro";

    // Its clips bring the button back.
    void SetContinueButtonEnabled(bool isEnabled);
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<engine::SceneObject> m_continueButton;
};

// Comes in place of the inventory at the first visit: it tells what shards and pouches are, and gives the player a first one.
class FSShardTutorialIntro : public world::FSWorldBase, public IBottomBarScreen {
public:
    static constexpr const char* k_continueTapDetected = "ContinueTapDetected";

    explicit FSShardTutorialIntro(world::WorldSceneServices& services);

    std::string TabToFocus(std::string_view) const override;

protected:
    void StateEntry_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    enum class Step { PouchInformation, PouchIntroduction, Inventory };

    Step m_nextStep = Step::PouchInformation;
};

class FMShardsHowToPopup : public world::FMArbitratedWorldPopup {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FSShardsHowToPopup : public world::FSWorldBase {
public:
    static constexpr const char* k_casPath = "FEATURES/SHARDS/FMShardsHowToPopup.prefab";

    explicit FSShardsHowToPopup(world::WorldSceneServices& services);

protected:
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

}  // namespace world_ui
