#pragma once

#include <memory>
#include <string>

#include "engine/animation/animator.h"
#include "kit/foundation/utils/weighted_item_collection.h"
#include "kit/framework/conditions/prerequisite.h"

namespace match_scene {

class MrParcelloPrerequisitePackage;

// One thing that the mascot may do, and the conditions for it.
struct MrParcelloAnimationConditions {
    std::string AnimationName;  // the animator's trigger
    framework::PrerequisiteCollection Prerequisites;

    void Describe(engine::Fields& f);
};

// When the mascot thinks of something to do by itself.
enum class MrParcelloRandomAnimationCheckType { None = 0, Loop = 1, StateEnter = 2 };

// What may come to the mascot's mind.
class MrParcelloRandomAnimationVariantProvider : public engine::Asset {
public:
    bool ChecksOn(MrParcelloRandomAnimationCheckType type) const;
    // The animator's trigger for something that the mascot may do, chosen by chance; none when the list is empty.
    engine::Maybe<const std::string> TryGetAnimationVariant(engine::Random& random) const;

    void Describe(engine::Fields& f) override;

private:
    friend class MrParcelloStateMachineBehaviour;

    foundation::WeightedItemCollection<foundation::BaseWeightedItem<std::string>> m_randomList;
    MrParcelloRandomAnimationCheckType m_randomAnimationCheckType{};
};

// The mascot's mind in one state of its animation: of all that it might react to, the first thing counts. Otherwise it
// may do something by itself.
class MrParcelloStateMachineBehaviour : public engine::AnimatorBehaviour {
public:
    void OnStateEnter(engine::Animator& animator) override;
    void OnStateUpdate(engine::Animator& animator, float normalisedTime) override;
    void Check(const engine::AnimatorController& controller, engine::AssetReader& reader) const override;
    void Describe(engine::Fields& f) override;

private:
    bool TryReact(engine::Animator& animator) const;
    void TryVariant(engine::Animator& animator, MrParcelloRandomAnimationCheckType type) const;

    engine::List<MrParcelloAnimationConditions> m_animationTransitions;
    engine::Shared<MrParcelloPrerequisitePackage> m_prerequisitePackage;
    engine::Shared<MrParcelloRandomAnimationVariantProvider> m_randomAnimationVariantProvider;
    int m_loopCount = 0;
};

}  // namespace match_scene
