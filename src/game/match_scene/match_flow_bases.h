#pragma once

#include "engine/scene/stage.h"
#include "game/framework/level_variants.h"
#include "game/framework/match_game_scene_services.h"
#include "game/match_scene/match_game_session_service.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/scenes/screen.h"
#include "kit/framework/scenes/serviced_states.h"
#include "kit/framework/scenes/shared_ui_views.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objectives_progress.h"
#include "rules/account/progress/end_of_content_service.h"

namespace framework {
class FIButton;
}

namespace match_scene {

// The levels that a player plays, as flags: the game's own, or the stages that follow the last of them.
enum class EndOfContentFlagsEnum : int { None = 0, NonEndOfContent = 1, EndOfContent = 2 };

// Base of the flow states in a level's scene.
class FSMatchBase : public framework::FSCommonServicedBase<MatchGameSceneServices> {
public:
    using FSCommonServicedBase::FSCommonServicedBase;
};

// A flow state that holds the board: while it is on the stack, no command is taken.
template <class Base = FSMatchBase>
class FSHoldingTheBoard : public Base {
public:
    template <class... Args>
    explicit FSHoldingTheBoard(MatchGameSceneServices& services, Args&&... args)
        : Base(services, std::forward<Args>(args)...), m_level(services) {}

protected:
    void StateEntry_Attaching() override {
        Base::StateEntry_Attaching();
        m_level.sessionService->Session().Grid().CommandProcessor().Lock();
    }
    void StateExit_Detaching() override {
        Base::StateExit_Detaching();
        m_level.sessionService->Session().Grid().CommandProcessor().Release();
    }

    MatchGameSceneServices& m_level;
};

// A flow state that holds the board, and leaves by itself when what still falls has won the level.
template <class Base = FSMatchBase>
class FSUntilLevelIsWon : public FSHoldingTheBoard<Base> {
public:
    using FSHoldingTheBoard<Base>::FSHoldingTheBoard;

protected:
    void StateUpdate_Active() override {
        if (this->m_level.sessionService->Session().Objectives().IsComplete()) {
            this->Stack()->Pop();
        } else {
            Base::StateUpdate_Active();
        }
    }
};

// Calls `goOn` between two scenes. If work is pending, it is done first, for two seconds at the most.
void AfterPendingWork(const MatchGameSceneServices& services, std::function<void()> goOn);

// Base of the views of popups in a level.
class FVMatchBase : public framework::FVAnimatedSharedUI<MatchGameSceneServices, framework::MatchHUDTypes> {
public:
    using FVAnimatedSharedUI::FVAnimatedSharedUI;

protected:
    using Base = framework::FVAnimatedSharedUI<MatchGameSceneServices, framework::MatchHUDTypes>;
};

// A scene may hold several templates of one popup, for levels of different difficulty. This says which levels one is for.
class MatchGameLevelVariant : public framework::IMatchGameLevelVariant {
public:
    bool IsCompatible(const LevelParameters& level, const account::IEndOfContentStateProvider& endOfContent) const override;
    void OnSelected() override {}
    void OnRejected() override {}

protected:
    void DescribeVariant(engine::Fields& f);
    virtual EndOfContentFlagsEnum GetCurrentEndOfContentFlagsEnum(const account::IEndOfContentStateProvider& endOfContent) const;

private:
    LevelDifficultyFlagsEnum m_supportedDifficulties{};
    EndOfContentFlagsEnum m_endOfContentSupport{};
};

// Base of the components on the templates of popups in a level.
class FMMatchBase : public framework::FMAnimated, public MatchGameLevelVariant {
public:
    void Describe(engine::Fields& f) override;
};

// A popup that also takes buttons from elsewhere in its scene, such as the one beside the HUD's coins.
class FMWithSharedButtons : public framework::FMAnimated {
public:
    engine::List<framework::IFlowInput*> GetEmbeddedInputs() const override;
    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::Ref<framework::FIButton>> m_sharedButtons;
};

// Finds the popup of class T that suits the level, or else any of that class: without a popup the level would have no end.
template <class T>
class FindMatchGameLevelVariantMonoInSceneViewProvider : public framework::FindMonoInSceneViewProvider<T> {
public:
    // Finds the popup for the level that is being played.
    explicit FindMatchGameLevelVariantMonoInSceneViewProvider(const MatchGameSceneServices& services)
        : FindMatchGameLevelVariantMonoInSceneViewProvider(*services.stage, services.sessionService->LevelParameters(),
                                                           *services.endOfContentService) {}
    FindMatchGameLevelVariantMonoInSceneViewProvider(engine::Stage& stage, LevelParameters level,
                                                     const account::IEndOfContentStateProvider& endOfContent)
        : framework::FindMonoInSceneViewProvider<T>(stage),
          m_stage(stage),
          m_levelParameters(std::move(level)),
          m_endOfContentService(endOfContent) {}

protected:
    engine::Maybe<T> FindMono() override {
        for (T* mono : m_stage.FindAll<T>()) {
            if (mono->IsCompatible(m_levelParameters, m_endOfContentService)) return mono;
        }
        foundation::LogUtils::WarningLog("Failed to find a " + engine::FullTypeName(typeid(T)) + " compatible with level parameters " +
                                         m_levelParameters.ToString());
        return framework::FindMonoInSceneViewProvider<T>::FindMono();
    }

private:
    engine::Stage& m_stage;
    const LevelParameters m_levelParameters;
    const account::IEndOfContentStateProvider& m_endOfContentService;
};

}  // namespace match_scene
