#pragma once

#include "game/framework/flow_view_providers.h"
#include "game/framework/world_flow_bases.h"

namespace foundation {
class LocalisedTextLabel;
}

// The popups that say how the board is played, and why the player can't go on as usual.
namespace world {

// Comes up when the player wants to roll without a die to pay for it, and tells him that levels bring new ones.
class FSOutOfDice : public FSWorldBase {
public:
    static constexpr const char* k_genericCasPath = "FEATURES/METAGAME/FMOutOfDice.prefab";
    static constexpr const char* k_endOfContentCasPath = "FEATURES/METAGAME/FMOutOfDice Variant EOC.prefab";

    explicit FSOutOfDice(WorldSceneServices& services);

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "player_choice_indirect"; }
    std::string AnalyticsFlowStateName() const override { return "OutOfDicePopup"; }
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

// The screen that follows a roll without dice: the popup above or, where dice have waited for the end of the league, the league's
// result, which gives them back.
framework::FlowState& CreateOutOfDice(WorldSceneServices& services);

// A popup in front of a board without its HUD.
class FMPlainWorldPopup : public FMWorldBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FMOutOfDice : public FMPlainWorldPopup {};

// Tells the player that his device has no room for the game that was to be saved.
class FSDeviceFull : public framework::Screen<framework::Closable<FSWorldBase>, framework::LoadedWhenNeeded<class FMDeviceFull>> {
public:
    using Screen::Screen;
};

class FMDeviceFull : public FMPlainWorldPopup {
public:
    static constexpr const char* k_casPath = "FEATURES/METAGAME/FMDeviceFull.prefab";
};

// Texts that replace those of the popup's template.
struct ContentCompletedViewConfig {
    std::string TitleLocalisationKey;
    std::string DescriptionLocalisationKey;

    friend bool operator==(const ContentCompletedViewConfig&, const ContentCompletedViewConfig&) = default;
};

// Tells the player that he has been through all there is, of boards or of levels.
class FSContentCompleted : public FSWorldBase {
public:
    void SetViewConfig(ContentCompletedViewConfig viewConfig) { m_contentCompletedViewConfig = std::move(viewConfig); }

protected:
    using FSWorldBase::FSWorldBase;

    virtual void OnClose() { Stack()->Pop(); }

    void OnViewProvided() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    std::optional<ContentCompletedViewConfig> m_contentCompletedViewConfig;
};

// Tells the player that he has completed all boards. When it is closed the scene is built anew, with the board for such players.
class FSBoardsContentCompleted : public framework::Screen<FSContentCompleted, class FMBoardsContentCompleted> {
public:
    using Screen::Screen;

protected:
    void OnClose() override;
};

class FSLevelsContentCompleted : public framework::Screen<FSContentCompleted, class FMLevelsContentCompleted> {
public:
    explicit FSLevelsContentCompleted(WorldSceneServices& services);

protected:
    void StateEntry_Attaching() override;
};

class FMContentCompleted : public FMArbitratedWorldPopup {
public:
    // Writes the texts of the config. Without a config those of the template stay.
    void LocaliseLabels(const std::optional<ContentCompletedViewConfig>& config);

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_title;
    engine::Ref<foundation::LocalisedTextLabel> m_description;
    std::optional<ContentCompletedViewConfig> m_ownKeys;
};

class FMBoardsContentCompleted : public FMContentCompleted {};

class FMLevelsContentCompleted : public FMContentCompleted {};

// Tells how the board is played, for players who knew another kind of it.
class FSMetaHowToPopup : public framework::Screen<framework::Closable<FSWorldBase>, framework::LoadedWhenNeeded<class FMMetaHowToPopup>> {
public:
    using Screen::Screen;
};

class FMMetaHowToPopup : public FMArbitratedWorldPopup {
public:
    static constexpr const char* k_casPath = "EVENTS/METAUPDATE/MetaUpdateEventInfoPopup.prefab";

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

}  // namespace world
