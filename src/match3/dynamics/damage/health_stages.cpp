/*
 * Shows the points of a health store as animations whose names contain the number of points left.
 * Init puts the drivers on the entity's mixer, OnChanged starts the animation for the new value,
 * and TryUpdateAnimation moves it on until it is complete. With separate idle settings two drivers
 * take turns, one for changes and one for idling; otherwise a single driver plays change and idle
 * as one sequence. OnChanged must follow the change of health, as the names are made from the
 * current value.
 */
#include "match3/dynamics/damage/health_stages.h"

#include <algorithm>
#include <fmt/core.h>

#include "match3/core/entities/entity.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle_specification.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

namespace {

constexpr float k_nominalDuration = 1;  // seconds, for idle animations and for changes without a duration in the settings

}  // namespace

EntityViewAnimation HealthStagedAnimationViewDelegate::Change() const {
    const int stage = m_health.Remaining();
    const std::vector<float>& durations = m_specification.transitionDurations;
    // The list starts with stage 1, so stage n is found at n - 1. With durations {0.5, 0.8}, 2
    // points left give HealthStage2 with 0.8 seconds; stages 0 and 3 are outside the list and get
    // the nominal duration.
    const bool isKnown = stage >= 1 && stage <= static_cast<int>(durations.size());
    return {fmt::format("HealthStage{}", stage), isKnown ? durations[static_cast<std::size_t>(stage) - 1] : k_nominalDuration, false};
}

EntityViewAnimation HealthStagedAnimationViewDelegate::Idle() const {
    return {fmt::format("HealthStage{}Idle", m_health.Remaining()), k_nominalDuration, false};
}

EntityViewAnimationInstance& HealthStagedAnimationViewDelegate::PlaySequence(const std::vector<EntityViewAnimation>& animations) const {
    auto& instance = m_entity.Match().New<EntityViewAnimationSequenceInstance>(animations);
    instance.SetTimeRate(1);
    instance.SetAutoplay(true);
    return instance;
}

void HealthStagedAnimationViewDelegate::Init() {
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(m_entity);
    // Both drivers then stay empty, which OnChanged and TryUpdateAnimation check before doing
    // anything.
    if (!mixer) return;
    EntityViewAnimationInstance& idle = PlaySequence({Idle()});
    MatchLife& match = m_entity.Match();
    if (m_specification.idleAnimationSpecification) {
        // Has no animation until the first change, hence the check of Value in TryUpdateAnimation.
        m_healthAnimationViewDriver = match.New<EVDAnimation>("HealthChange", m_specification.animationSpecification, nullptr);
        m_idleAnimationViewDriver = match.New<EVDAnimation>("HealthIdle", *m_specification.idleAnimationSpecification, idle);
        mixer->AddDriver(*m_healthAnimationViewDriver);
        mixer->AddDriver(*m_idleAnimationViewDriver);
    } else {
        m_healthAnimationViewDriver = match.New<EVDAnimation>("Health", m_specification.animationSpecification, idle);
        mixer->AddDriver(*m_healthAnimationViewDriver);
    }
}

void HealthStagedAnimationViewDelegate::OnChanged() {
    if (!m_healthAnimationViewDriver) return;
    // Without an idle driver there is nothing to switch between: the sequence runs from the change
    // into the idle animation by itself. A new change replaces a sequence that is still running.
    if (!m_idleAnimationViewDriver) {
        m_healthAnimationViewDriver->SetValue(PlaySequence({Change(), Idle()}));
        return;
    }
    MatchLife& match = m_entity.Match();
    m_healthAnimationViewDriver->SetActive(true);
    m_healthAnimationViewDriver->SetValue(EntityViewAnimationInstance::Play(match, Change(), false));
    m_idleAnimationViewDriver->SetActive(false);
    // The idle animation waits until the change has been shown.
    m_idleAnimationViewDriver->SetValue(match.New<EntityViewAnimationInstance>(Idle()));
}

bool HealthStagedAnimationViewDelegate::TryUpdateAnimation(Number dt) {
    const Maybe<EVDAnimation> change = m_healthAnimationViewDriver;
    // False tells the health module that this store needs no further update.
    if (!change || !change->Value() || change->Value()->Complete()) return false;
    // An inactive change driver means that the idle animation has taken over.
    if (m_idleAnimationViewDriver && !change->Active()) return false;
    change->Value()->Update(dt);
    // The handover happens in the same update that completes the change, so no frame is left
    // without an active driver. The idle animation was prepared in OnChanged and is set going
    // here.
    if (m_idleAnimationViewDriver && change->Value()->Complete()) {
        change->SetActive(false);
        m_idleAnimationViewDriver->SetActive(true);
        m_idleAnimationViewDriver->Value()->SetTimeRate(1);
        m_idleAnimationViewDriver->Value()->SetAutoplay(true);
    }
    return true;
}

std::vector<engine::OperationCall> HealthStagedAnimationViewDelegate::GetAnimationEvents() const {
    std::vector<engine::OperationCall> events;
    const Maybe<IEntityView> view = TryGetMainView(m_entity);
    const Maybe<IViewAnimationEvents> animations = view ? view->TryGet<IViewAnimationEvents>() : Maybe<IViewAnimationEvents>();
    if (!animations) return events;
    for (const auto& skipped : m_specification.unlimitedDamageAnimationOverrides) {
        // Keeps the entries for the current health and below, the stages that unlimited damage
        // jumps over: with 2 points left, those for 2, 1 and 0 count and one for 3 doesn't. The
        // health must not have been reduced yet.
        if (skipped.healthRemaining > m_health.Remaining()) continue;
        for (engine::OperationCall& event : animations->GetAnimationEvents(skipped.overriddenAnimationStateName)) {
            // Events pass only if the settings list their name; with an empty list none are
            // collected.
            if (std::ranges::count(m_specification.validAnimationEventFunctions, event.name) > 0) events.push_back(std::move(event));
        }
    }
    return events;
}

}  // namespace match3
