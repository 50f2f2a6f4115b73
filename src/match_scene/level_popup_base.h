#pragma once

#include "engine/base/life.h"
#include "match3/core/level_data.h"
#include "match3/core/objectives_progress.h"
#include "match_scene/match_flow_bases.h"
#include "match_scene/objectives_ui.h"

namespace match_scene {

// The template of a popup that shows a level's objectives, before it or after it was lost.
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

protected:
    using Base = framework::FVAnimatedSharedUI<SceneServicesType, SharedUITypes>;

    void InitObjectivesUIView(const match3::MatchGameObjectivesData& objectives) {
        m_objectivesUIView = std::make_unique<ObjectivesUIView>(*m_levelPopupMono.ObjectivesUI(), objectives);
    }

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

}  // namespace match_scene
