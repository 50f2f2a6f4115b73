#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/scene_object.h"
#include "match3/core/basics/base.h"

namespace engine {
class Image;
class Label;
class Template;
}  // namespace engine

namespace match3 {

class IObjectiveData;
class MatchGameObjectivesData;

// One objective of a level: its colour, and how much is left.
class SingleObjectiveViewMono : public engine::Component {
public:
    void Setup(const IObjectiveData& objective);
    void SetQuantity(std::string text);
    // Shows a mark in place of the number.
    void SetComplete(bool complete);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_quantity;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::SceneObject> m_completedObject;
};

// A plain list of a level's objectives, for scenes that try the board out.
class TestObjectiveViewMono : public engine::Component {
public:
    void Setup(const MatchGameObjectivesData& objectives);
    void UpdateObjective(std::string_view context, int quantity);
    void UpdateCompleteness(std::string_view context, bool complete);
    // The view of an objective; none for one that the level doesn't have.
    Maybe<SingleObjectiveViewMono> Find(std::string_view context) const;

    void Describe(engine::Fields& f) override;

private:
    engine::Shared<engine::Template> m_objectiveViewPrefab;
    engine::Ref<engine::SceneObject> m_objectivesParent;
    engine::OrderedMap<std::string, engine::Ref<SingleObjectiveViewMono>> m_objectives;
};

}  // namespace match3
