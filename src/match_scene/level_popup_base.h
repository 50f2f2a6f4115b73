#pragma once

#include "match3/core/level_data.h"
#include "match3/core/objectives_progress.h"
#include "match_scene/match_flow_bases.h"
#include "match_scene/objectives_ui.h"

namespace match_scene {

// The template of a popup that shows a level's objectives, before it is played or after it was lost.
class FMLevelPopupBase : public FMMatchBase {
public:
    engine::Maybe<ObjectivesUIMono> ObjectivesUI() const { return m_objectivesUIMono.Get(); }
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<ObjectivesUIMono> m_objectivesUIMono;
};

// Its view, in the world as in the level's scene.
template <class SceneServicesType, class SharedUITypes>
class FVLevelPopupBase : public framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes> {
public:
    explicit FVLevelPopupBase(FMLevelPopupBase& mono)
        : framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes>(mono), m_levelPopupMono(mono) {}

    // By its state, each time that the popup opens.
    virtual void Init(const match3::LevelData& level, const match3::IObjectiveTypeRegister& objectiveTypes) {
        const match3::MatchGameObjectivesData objectives(level.objectives, objectiveTypes);
        m_objectivesUIView = std::make_unique<ObjectivesUIView>(*m_levelPopupMono.ObjectivesUI(), objectives);
    }

protected:
    using Base = framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes>;

    // Ticks and crosses. Of several objectives with one context the last decides.
    void SetObjectivesCompletionStatus(const match3::ObjectivesProgress& progress) {
        for (const auto& [context, objectives] : progress.TrackedObjectives()) {
            const auto element = m_objectivesUIView->Find(context);
            if (!element || objectives.empty()) continue;
            if (objectives.back()->IsCompleted.Value()) {
                element->SetComplete(true);
            } else {
                element->SetFailed(true);
            }
        }
    }

private:
    FMLevelPopupBase& m_levelPopupMono;
    std::unique_ptr<ObjectivesUIView> m_objectivesUIView;
};

// Its state. ViewType is the popup's own view.
template <class ViewType, class SceneServicesType>
class FSLevelPopupBase : public framework::FSCommonServicedBase<SceneServicesType> {
public:
    FSLevelPopupBase(SceneServicesType& services, const match3::IObjectiveTypeRegister& objectiveTypes)
        : framework::FSCommonServicedBase<SceneServicesType>(services), m_objectiveTypeRegister(objectiveTypes) {}

protected:
    using Base = FSLevelPopupBase;

    // The level that it is about.
    virtual const match3::LevelData& GetLevelData() const = 0;

    bool SendAnalytics() const override { return true; }
    void SetOutcome(const char* outcome) { this->m_analyticsSignalBuilder->SetOutcome(outcome); }

    void StateEntry_Attaching() override {
        framework::FSCommonServicedBase<SceneServicesType>::StateEntry_Attaching();
        if (auto* const view = dynamic_cast<ViewType*>(this->m_view.Get())) view->Init(GetLevelData(), m_objectiveTypeRegister);
    }

private:
    const match3::IObjectiveTypeRegister& m_objectiveTypeRegister;
};

}  // namespace match_scene
