/*
 * Runs the steps of a block one after another and reports the block's state to the course.
 * Conditions of the block arrive in OnMet, changes of the current step in OnStepStateChanged, and
 * both lead to the methods that enter a state. One call can go through several states, because
 * Poll and StartStep act on conditions that are already met. So a state has to be set before the
 * lists are polled or a step is started.
 */
#include "game/tutorial/courses/game_ftue_block_instance.h"

#include <fmt/format.h>

#include "game/tutorial/augmentations/ftue_augmentation_service.h"
#include "game/tutorial/courses/game_ftue_course_progress.h"

namespace tutorial {

// The structured name has to read m_info, as info has been moved from; m_info must therefore stay
// declared before m_structuredName.
GameFTUEBlockInstance::GameFTUEBlockInstance(FTUEFullBlockInfo info, GameFTUECourseProgress& parentCourse, int blockIndex,
                                             const GameFTUEServices& services, int globalStepBaseIndex)
    : FTUEMachine(services),
      m_info(std::move(info)),
      m_parentCourse(parentCourse),
      m_structuredName(fmt::format("{}[{}] ({})", parentCourse.Info().Name, blockIndex, m_info.Name)),
      m_globalStepBaseIndex(globalStepBaseIndex) {}

void GameFTUEBlockInstance::EnterAwaitingActivationState() {
    CheckEntry("Awaiting Activation", m_state, {FTUEBlockStateEnum::Dormant, FTUEBlockStateEnum::Postponed});
    Drop({Retry});
    Build({Activation, Expiry});
    SetState(FTUEBlockStateEnum::AwaitingActivation);
    Poll();
}

void GameFTUEBlockInstance::OnMet(FTUEListKind kind) {
    if (m_state == FTUEBlockStateEnum::AwaitingActivation) {
        if (kind == Activation) EnterActiveState();
        if (kind == Expiry) End(FTUEBlockStateEnum::Expired);
    } else if (m_state == FTUEBlockStateEnum::Active) {
        if (kind == Postponement) EnterPostponedState();
        if (kind == Abandonment) End(FTUEBlockStateEnum::Abandoned);
    } else if (m_state == FTUEBlockStateEnum::Postponed && kind == Retry) {
        EnterAwaitingActivationState();
    }
}

void GameFTUEBlockInstance::OnStepStateChanged(GameFTUEStepInstance& step, FTUEStepStateEnum state) {
    if (m_state != FTUEBlockStateEnum::Active) return;
    if (state == FTUEStepStateEnum::Postponed) EnterPostponedState();
    if (state == FTUEStepStateEnum::Expired || state == FTUEStepStateEnum::Abandoned) End(FTUEBlockStateEnum::Abandoned);
    if (state != FTUEStepStateEnum::Complete) return;
    // The next step may end the block and the course with it, so the course is held until its
    // event has been raised.
    const auto course = m_parentCourse.weak_from_this().lock();
    StartStep(step.StepIndex() + 1);
    m_parentCourse.OnStepCompletedEvent(step);
}

void GameFTUEBlockInstance::EnterActiveState() {
    Drop({Activation, Expiry});
    Build({Postponement, Abandonment});
    SetState(FTUEBlockStateEnum::Active);
    StartStep(0);
    Poll();
}

void GameFTUEBlockInstance::StartStep(int index) {
    // With three steps, the end of step 2 leads to index 3 and completes the block; a block
    // without steps completes at once.
    if (index >= m_info.Steps.Count()) return End(FTUEBlockStateEnum::Complete);
    m_stepInstance = std::make_shared<GameFTUEStepInstance>(m_info.Steps[static_cast<std::size_t>(index)], *this, index, m_services);
    m_stepInstance->OnStateChangedEvent.Add(this, &GameFTUEBlockInstance::OnStepStateChanged);
    m_stepInstance->EnterAwaitingActivationState();
}

void GameFTUEBlockInstance::EnterPostponedState() {
    // Kept alive to the end of this call: when the block is retried within it, the new lists must not get the old ones' addresses.
    const auto discarded = m_stepInstance;
    Destroy();
    Build({Retry});
    SetState(FTUEBlockStateEnum::Postponed);
    Poll();
}

void GameFTUEBlockInstance::End(FTUEBlockStateEnum state) {
    // Cleans up first, since the course may start the next block within SetState.
    Destroy();
    SetState(state);
}

void GameFTUEBlockInstance::SetState(FTUEBlockStateEnum state) {
    m_state = state;
    OnStateChangedEvent(*this, state);
}

void GameFTUEBlockInstance::RemoveAugmentations(bool includePersistent) {
    // The bracket keeps names apart: "Intro[" takes in "Intro[0]" and "Intro[p]", but not
    // "Intro2[0]".
    m_services.AugmentationService.RemoveAllAugmentations(m_info.Name + "[", includePersistent);
}

void GameFTUEBlockInstance::Destroy() {
    DestroyPrerequisites();
    const auto step = std::exchange(m_stepInstance, nullptr);
    // Without a step no augmentations are removed, so a second call has no effect.
    if (!step) return;
    step->Destroy();
    RemoveAugmentations(/*includePersistent*/ true);
}

std::string GameFTUEBlockInstance::GetDebugString() const {
    return fmt::format("{}  State: {}  Step: {}", m_structuredName, engine::EnumName(m_state),
                       m_stepInstance ? m_stepInstance->GetDebugString() : "null");
}

}  // namespace tutorial
