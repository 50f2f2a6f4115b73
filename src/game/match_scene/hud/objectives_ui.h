#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "match3/core/basics/numbers.h"

namespace engine {
class Image;
class Label;
class SceneObject;
class Template;
class UIParticle;
}  // namespace engine

namespace foundation {
class LocalisedTextLabel;
}

namespace match3 {
class IObjectiveData;
class MatchGameObjectivesData;
class PFXManager;
}  // namespace match3

namespace presentation {
class AnimationFSMMono;
}

namespace match_scene {

class MatchGameSessionAdapter;

// The icon of one objective, with how much is left.
class ObjectiveUIElementMono : public engine::Component {
public:
    void SetPFXManager(engine::Maybe<match3::PFXManager> pfxManager) { m_pfxManager = pfxManager; }

    // Shows a number at once, without animation.
    void SetQuantity(int quantity);
    void HideQuantity();
    void UpdateQuantity(int quantity, bool initialising);
    // Shows a tick in place of the number; once complete it stays so.
    void SetComplete(bool complete);
    // Shows a cross in place of the number.
    void SetFailed(bool failed);
    // Plays the icon's answer to a collected piece that has arrived.
    void Collect();
    glm::vec2 WorldPosition() const;

    void PlayObjectiveCompletedPFX();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_quantity;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::SceneObject> m_completedObject;
    engine::Ref<engine::SceneObject> m_failedObject;
    engine::Shared<engine::Template> m_collectFxPrefab;
    engine::Ref<engine::UIParticle> m_objectiveCompletedVFX;
    engine::Ref<engine::SceneObject> m_collectFxLocator;
    engine::Ref<presentation::AnimationFSMMono> m_animationFSMMono;
    std::string m_objectiveUpdatedAnimationState;
    std::string m_objectiveCompletedAnimationState;
    engine::Maybe<match3::PFXManager> m_pfxManager;
    bool m_completed = false;
};

// Which icon stands for which objective.
class ObjectiveViewSettings : public engine::Asset {
public:
    // The icon for an objective; none when it has none of its own.
    std::shared_ptr<engine::Template> TryGetTemplate(std::string_view context) const;
    void Describe(engine::Fields& f) override;

private:
    engine::OrderedMap<std::string, std::shared_ptr<engine::Template>> m_objectiveViews;
};

// Where the icons of a level's objectives stand: in one row, or in two when there are many.
class ObjectivesUIMono : public engine::Component {
public:
    ObjectiveUIElementMono& CreateElement(const match3::IObjectiveData& objective, int index, int count);
    void Clear();

    void Describe(engine::Fields& f) override;

private:
    engine::SceneObject& RowOf(int index, int count) const;

    engine::Shared<engine::Template> m_prefab;
    engine::Ref<engine::SceneObject> m_topLayout;
    engine::Ref<engine::SceneObject> m_bottomLayout;
    bool m_useStaggeredLayout = false;
    int m_maxObjectivesPerStaggeredLayoutGroup = 2;
    float m_objectiveScaleMultiplier = 1;
    engine::Shared<ObjectiveViewSettings> m_objectiveViewSettings;
};

// The objectives of a level: in the HUD they follow the game and tell where collected pieces fly, in popups they stand still.
class ObjectivesUIView : public engine::Living {
public:
    ObjectivesUIView(ObjectivesUIMono& mono, MatchGameSessionAdapter& adapter, match3::PFXManager& pfxManager);
    ObjectivesUIView(ObjectivesUIMono& mono, const match3::MatchGameObjectivesData& objectivesData);

    // The icon of an objective; none for one that the level doesn't have.
    engine::Maybe<ObjectiveUIElementMono> Find(std::string_view context) const;

private:
    void CreateObjectives(const match3::MatchGameObjectivesData& objectivesData, engine::Maybe<match3::PFXManager> pfxManager);

    void ObjectiveChanged(std::string_view context, int quantity, bool initialising);
    void ObjectiveCompletenessChanged(std::string_view context, bool complete);
    void AllObjectivesCompleted();
    void ObjectiveCollected(std::string_view context);

    const engine::Ref<ObjectivesUIMono> m_mono;
    engine::OrderedMap<std::string, engine::Ref<ObjectiveUIElementMono>> m_objectiveViews;
};

// How many moves are left.
class MovesUIView : public engine::Living {
public:
    MovesUIView(foundation::LocalisedTextLabel& movesLabel, MatchGameSessionAdapter& adapter);

private:
    void OnMovesChanged(int moves);
    void OnNotifyInfiniteMoves();

    const engine::Ref<foundation::LocalisedTextLabel> m_movesLabel;
};

}  // namespace match_scene
