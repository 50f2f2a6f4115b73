#include "game/match_scene/hud/mr_parcello_behaviour.h"

#include "engine/app/engine.h"
#include "engine/assets/asset_reader.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/match_scene/hud/mr_parcello.h"

namespace match_scene {

using enum MrParcelloRandomAnimationCheckType;

namespace {

const engine::Registered<MrParcelloRandomAnimationVariantProvider> s_variants;
const engine::Registered<MrParcelloStateMachineBehaviour> s_behaviour;

}  // namespace

void MrParcelloAnimationConditions::Describe(engine::Fields& f) { f("AnimationName", AnimationName)("Prerequisites", Prerequisites); }

void MrParcelloRandomAnimationVariantProvider::Describe(engine::Fields& f) {
    f("RandomList", m_randomList)("RandomAnimationCheckType", m_randomAnimationCheckType);
}

bool MrParcelloRandomAnimationVariantProvider::ChecksOn(MrParcelloRandomAnimationCheckType type) const {
    return (static_cast<int>(m_randomAnimationCheckType) & static_cast<int>(type)) != 0;
}

engine::Maybe<const std::string> MrParcelloRandomAnimationVariantProvider::TryGetAnimationVariant(engine::Random& random) const {
    if (m_randomList.Items().empty()) return {};
    return m_randomList.TryGetRandomItem(random)->Item();
}

void MrParcelloStateMachineBehaviour::Describe(engine::Fields& f) {
    f("AnimationTransitions", m_animationTransitions)("PrerequisitePackage", m_prerequisitePackage);
    f("RandomAnimationVariantProvider", m_randomAnimationVariantProvider);
}

void MrParcelloStateMachineBehaviour::Check(const engine::AnimatorController& controller, engine::AssetReader& reader) const {
    const auto check = [&](const std::string& trigger) {
        if (!controller.HasTrigger(trigger)) reader.AddProblem("the animator has no trigger \"" + trigger + "\"");
    };
    for (const MrParcelloAnimationConditions& conditions : m_animationTransitions) check(conditions.AnimationName);
    if (!m_randomAnimationVariantProvider) return;
    for (const auto& variant : m_randomAnimationVariantProvider->m_randomList.Items()) check(variant.Item());
}

void MrParcelloStateMachineBehaviour::OnStateEnter(engine::Animator& animator) {
    animator.ResetAllTriggers();
    m_loopCount = 0;
    TryVariant(animator, StateEnter);
}

void MrParcelloStateMachineBehaviour::OnStateUpdate(engine::Animator& animator, float normalisedTime) {
    if (TryReact(animator) || static_cast<int>(normalisedTime) <= m_loopCount) return;
    ++m_loopCount;
    TryVariant(animator, Loop);
}

bool MrParcelloStateMachineBehaviour::TryReact(engine::Animator& animator) const {
    const auto package = m_prerequisitePackage->PrerequisitePackage;
    if (!package) return false;
    for (const MrParcelloAnimationConditions& conditions : m_animationTransitions) {
        if (!conditions.Prerequisites.CheckPrerequisites(*package)) continue;
        animator.SetTrigger(conditions.AnimationName);
        return true;
    }
    return false;
}

void MrParcelloStateMachineBehaviour::TryVariant(engine::Animator& animator, MrParcelloRandomAnimationCheckType type) const {
    if (!m_randomAnimationVariantProvider || !m_randomAnimationVariantProvider->ChecksOn(type)) return;
    const auto variant = m_randomAnimationVariantProvider->TryGetAnimationVariant(animator.GetEngine().Random());
    if (variant) animator.SetTrigger(*variant);
}

}  // namespace match_scene
