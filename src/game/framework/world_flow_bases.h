#pragma once

#include "game/framework/world_scene_services.h"
#include "kit/framework/flow/flow_view_mono.h"
#include "kit/framework/scenes/screen.h"
#include "kit/framework/scenes/serviced_states.h"
#include "kit/framework/scenes/shared_ui_views.h"

namespace board {
class ITileInfo;
}

namespace framework {
class FIButton;
class OneShotAnimationSequenceStep;
}  // namespace framework

namespace world {

// The bids of a view for the elements of the world's HUD.
using WorldHUDBids = presentation::SharedUIService<framework::WorldHUDTypes>::PreferencesList;

// Hides the whole HUD.
WorldHUDBids HideWorldHUD(int bid);
// Hides the whole HUD too, and darkens the board behind the view.
WorldHUDBids HideWorldHUDBehindFade(int bid, int fadeBid);

// Wishes for the world's HUD, for a flow that has no view of this scene.
using WorldHUDPortableContestant = presentation::SharedUIPortableContestant<framework::WorldHUDTypes>;

// The ways that lead from any screen of the board to others. Only the scene knows them all.
class IWorldRoutes {
public:
    virtual ~IWorldRoutes() = default;

    // The screen of a tab of the bottom bar; none for any message but a tab's, and for "Home".
    virtual engine::Maybe<framework::FlowState> TryGetTab(std::string_view message) = 0;
    // The next level's popup, or the news that there is none.
    virtual framework::FlowState& ToLevel() = 0;
    // Takes the dice that a roll costs and returns the state that rolls, which must then be entered. With too few dice it returns
    // the state that helps the player to more.
    virtual framework::FlowState& TakeDiceAndRoll() = 0;
    // Whether this is the idle board, which lies below all other screens.
    virtual bool IsIdleBoard(const framework::FlowState& state) const = 0;
};

// Base of the flow states in the board's scene.
class FSWorldBase : public framework::FSCommonServicedBase<WorldSceneServices> {
public:
    using FSCommonServicedBase::FSCommonServicedBase;

protected:
    using IFlowMessage = framework::IFlowMessage;
    using ProcessResult = IFlowMessage::ProcessResult;

    // Builds the board's scene anew, behind the cover for new boards. Does nothing while a scene is being loaded.
    void LoadWorldScene();
};

// Base of the components that the world's flow states have in the scene.
class FMWorldBase : public framework::FMAnimated {
public:
    // Buttons elsewhere in the scene, of the HUD for instance, that serve whichever view is in front.
    engine::List<engine::Ref<framework::FIButton>> SharedButtons;

    engine::Listeners<> MonoDestroyedEvent;

    void Describe(engine::Fields& f) override;

protected:
    void OnDestroyed() override { MonoDestroyedEvent.Raise(); }
};

// A popup whose template says what it wants of the HUD.
class FMArbitratedWorldPopup : public FMWorldBase, public presentation::IArbitrationPreferencesProvider {
public:
    const presentation::ArbitrationPreferencesList& ArbitrationPreferences() const override { return m_arbitrationPreferences; }

    void Describe(engine::Fields& f) override;

private:
    presentation::ArbitrationPreferencesList m_arbitrationPreferences;
};

// Base of the views of the world's flow states.
class FVWorldBase : public framework::FVAnimatedSharedUI<WorldSceneServices, framework::WorldHUDTypes> {
public:
    explicit FVWorldBase(FMWorldBase& mono) : FVAnimatedSharedUI(mono), m_mono(mono) {}

protected:
    // Registers the view's inputs anew.
    void InitializeInputs() { OnParentFlowStateChanged(); }
    engine::List<framework::IFlowInput*> FindEmbeddedInputs() override;
    void StateEntry_Foregrounding() override;

    const engine::Ref<FMWorldBase> m_mono;
};

// The popup of a tile. Its view is an FVWorldTileBase.
class FSWorldTileBase : public framework::Closable<FSWorldBase> {
public:
    // The tile is none when the token only passes it.
    FSWorldTileBase(WorldSceneServices& services, engine::Maybe<const board::ITileInfo> tile) : Closable(services), m_tile(tile) {}

protected:
    void StateEntry_Attaching() override;

    const engine::Maybe<const board::ITileInfo> m_tile;
};

// The view of a tile's popup, which stands alone over the darkened board.
class FVWorldTileBase : public FVWorldBase {
public:
    using FVWorldBase::FVWorldBase;

    // Says which tile it is, just before the view is presented.
    virtual void Init(engine::Maybe<const board::ITileInfo> tileInfo) { m_tileInfo = tileInfo; }

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUDBehindFade(1, 3); }

    engine::Maybe<const board::ITileInfo> m_tileInfo;
};

// The cover for new boards. It comes with the old scene and goes when the new one is ready.
class BoardTransitionUtility {
public:
    static void MarkBoardTransitionObjectAsDontDestroy(engine::SceneObject& object);
    // Takes the cover away, and destroys it.
    static std::unique_ptr<framework::OneShotAnimationSequenceStep> CreatePostTransitionStep(
        presentation::AnimationFSMMono& sceneTransitionAnimator);
};

}  // namespace world
