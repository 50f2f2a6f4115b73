#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "match3/dynamics/damage/damage_specification.h"
#include "match3/dynamics/lifecycle/lifecycle_specification.h"
#include "match3/dynamics/matching/matching_specification.h"
#include "match3/dynamics/movement/dynamics_specification.h"
#include "match3/specials/pieces/special_specification.h"

namespace match3 {

// Drawing and collision layers of the board; the higher one lies on top.
enum class MatchGridLayer { Backing = -200, Tile = -100, Token = 0, Cover = 100 };

struct BehaviourSpecification {
    std::string type;  // the behaviour's name in the behaviour registry; empty for no behaviour
    engine::Shared<const ExtraProxySO> extra;

    void Describe(engine::Fields& f);
};

// A small named switch of a type, with a text for whoever acts on it.
struct EntityRuleSpecification {
    std::string name;
    std::string parameters;

    void Describe(engine::Fields& f);
};

struct EntityRulesSpecification {
    std::vector<EntityRuleSpecification> rulesSpecifications;

    bool HasRule(std::string_view name) const { return TryGetRuleValue(name).has_value(); }
    // The parameters of the first rule of that name.
    std::optional<std::string> TryGetRuleValue(std::string_view name) const;

    void Describe(engine::Fields& f);
};

struct EntityPositionSpecification {
    EVDVector3Specification positionViewDriver;
    EVDLayerSpecification layerViewDriver;
    EVDAnimationSpecification animationViewDriver;
    EVDIntSpecification orderViewDriver;

    void Describe(engine::Fields& f);
};

enum class SelfParentChildrenModes { Self, Children, SelfAndChildren, Parent, SelfAndParent, None };

struct EntityPressableSpecification {
    std::vector<std::string> pressMessages;
    bool avoidPressMessagesIfCovered = false;
    bool allowPressMessagesIfCoveredByChildren = false;
    bool passPressMessagesToParent = false;
    EVDAnimationSpecification animationViewDriver;
    std::vector<EntityViewAnimation> healthBasedAnimationOverrides;
    bool pressDownMode = false;
    SelfParentChildrenModes invalidTapAnimationPlayMode = SelfParentChildrenModes::Self;

    void Describe(engine::Fields& f);
};

struct ObjectiveSpecification {
    std::string context;
    int value = 1;
    bool hasSubObjective = false;
    bool isOptional = false;

    void Describe(engine::Fields& f);
};

// For how long further bombs may aim at an entity that is already a bomb's target.
enum class MultipleTargetingMode { None, UntilHealthDepleted, UntilObjectiveCompleted };

struct EntityTargetSpecification {
    std::vector<std::string> inhibitingModifiers;
    MultipleTargetingMode multipleTargetingMode = MultipleTargetingMode::None;
    bool forceRetargetingOnGridLocationUnitsChanged = false;
    bool alwaysTrackAsPrioritisedTarget = false;
    std::string nonObjectivePrioritisedTargetContext;
    bool alwaysTargetEntityDirectly = false;

    void Describe(engine::Fields& f);
};

struct EntityChildSpecification {
    std::string entityType;
    NumberVector2 positionOffset{};
    int additionalOrderOffset = 0;

    void Describe(engine::Fields& f);
};

enum class ChildRemovalType { DetachedFromGrid, ParentHealthDepleted };

struct EntityChildrenSpecification {
    std::vector<EntityChildSpecification> children;
    EVDAnimationSpecification anyChildrenRemovedAnimationSpecification;
    EVDAnimationSpecification postAnyChildrenRemovedAnimationSpecification;
    EVDAnimationSpecification remainingChildrenUponRemovalAnimationSpecification;
    EVDAnimationSpecification childrenBaseAnimationSpecification;
    EVDAnimationSpecification childrenAllChildrenRemovedAnimationSpecification;
    EVDAnimationSpecification removalAnimationSpecification;
    bool attachChildrenToParentEntityViewNodes = false;
    ChildRemovalType removalType = ChildRemovalType::DetachedFromGrid;

    void Describe(engine::Fields& f);
};

struct EntityGroupSpecification {
    int defaultGroupId = 0;
    std::string defaultGroupType;

    void Describe(engine::Fields& f);
};

// A type of entity: its size and layer, and a section for each module that its entities have.
class EntitySpecification : public engine::Asset {
public:
    std::string entityType;
    int width = 1;
    int height = 1;
    std::optional<std::vector<bool>> unitMap;  // which cells of the area it covers; all without one
    bool ghost = false;
    int layer = static_cast<int>(MatchGridLayer::Token);

    std::optional<LifecycleSpecification> lifecycle;
    engine::Shared<const DynamicsSpecification> dynamics;
    std::optional<MatchingSpecification> matching;
    std::optional<GravitySpawnerSpecification> spawner;
    std::optional<ViewSpecification> view;
    std::optional<EntitySpecialSpecification> special;
    std::optional<BehaviourSpecification> behaviour;
    std::optional<DamageSpecification> damage;
    std::optional<HealthModuleSpecification> health;
    std::optional<EntityRulesSpecification> entityRules;
    EntityPositionSpecification position;
    std::optional<EntitySwappableSpecification> swappable;
    std::optional<EntityPressableSpecification> pressable;
    std::optional<ObjectiveSpecification> objective;
    engine::Shared<const EntityShufflingSpecification> shuffling;
    std::optional<EntityModifierSpecification> modifier;
    std::optional<EntityTargetSpecification> target;
    std::optional<EntityChildrenSpecification> children;
    std::optional<EntityGroupSpecification> group;

    void Describe(engine::Fields& f) override;
};

using EntitySpecificationFilter = std::function<bool(const EntitySpecification&)>;

// All types of entities, by name and in their authored order.
class IEntityLibrary {
public:
    virtual ~IEntityLibrary() = default;
    virtual const EntitySpecification* TryGetSpecification(std::string_view entityType) const = 0;
    // The types that pass the filter, or all without one.
    virtual std::vector<const EntitySpecification*> GetSpecifications(const EntitySpecificationFilter& filter) const = 0;
};

}  // namespace match3
