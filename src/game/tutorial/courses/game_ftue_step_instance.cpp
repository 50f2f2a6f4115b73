/*
 * Runs one step: waits for its activation, applies its augmentations, and clears up when it
 * completes or is given up. Conditions reach it through OnMet, and each new state is reported to
 * the block, which may then start the next step, postpone or end. The block does so within
 * SetState, so clearing up has to come before it. Augmentations are filed under keys that begin
 * with the block's name, and are found again for removal by that beginning.
 */
#include "game/tutorial/courses/game_ftue_step_instance.h"

#include <fmt/format.h>

#include "engine/app/device_clock.h"
#include "engine/data/type_registry.h"
#include "game/tutorial/augmentations/ftue_augmentation_infos.h"
#include "game/tutorial/augmentations/ftue_augmentation_service.h"
#include "game/tutorial/courses/game_ftue_block_instance.h"
#include "game/tutorial/highlighting/mask/screen_masking_service.h"
#include "kit/foundation/log_utils.h"

namespace tutorial {

// For step 2 of block "Intro" the prefixes are "Intro[2]" and "Intro[p]". The block's steps share
// the second, so that a later step can replace a persistent augmentation.
GameFTUEStepInstance::GameFTUEStepInstance(const FTUEStepInfo& info, GameFTUEBlockInstance& parentBlock, int stepIndex,
                                           const GameFTUEServices& services)
    : FTUEMachine(services),
      m_info(info),
      m_parentBlock(parentBlock),
      m_stepIndex(stepIndex),
      m_augmentationKeyPrefix(fmt::format("{}[{}]", parentBlock.Info().Name, stepIndex)),
      m_persistentAugmentationKeyPrefix(parentBlock.Info().Name + "[p]") {}

int GameFTUEStepInstance::GlobalStepIndex() const { return m_parentBlock.GlobalStepBaseIndex() + m_stepIndex; }

void GameFTUEStepInstance::EnterAwaitingActivationState() {
    CheckEntry("Awaiting Activation", m_state, {FTUEStepStateEnum::Dormant, FTUEStepStateEnum::Postponed});
    Build({Activation, Expiry});
    SetState(FTUEStepStateEnum::AwaitingActivation);
    Poll();
}

void GameFTUEStepInstance::OnMet(FTUEListKind kind) {
    const auto block = m_parentBlock.shared_from_this();  // keeps the step's data alive during this call
    if (m_state == FTUEStepStateEnum::AwaitingActivation) {
        if (kind == Activation) EnterActiveState();
        if (kind == Expiry) GiveUp(FTUEStepStateEnum::Expired);
    } else if (m_state == FTUEStepStateEnum::Active) {
        if (kind == Postponement) GiveUp(FTUEStepStateEnum::Postponed);
        if (kind == Abandonment) GiveUp(FTUEStepStateEnum::Abandoned);
        if (kind == Completion) EnterCompletedState();
    }
}

void GameFTUEStepInstance::EnterActiveState() {
    Drop({Activation, Expiry});
    // Made before the augmentations are applied, so that what these set off can already count for
    // the new lists.
    Build({Completion, Postponement, Abandonment});
    SetState(FTUEStepStateEnum::Active);
    ApplyAugmentations();
    Poll();
}

void GameFTUEStepInstance::EnterCompletedState() {
    DestroyPrerequisites();
    // Persistent augmentations stay, so that the next step can replace them without a gap.
    if (m_info.AugmentationInfo && !m_info.AugmentationInfo->PersistAugmentationsOnExit) RemoveAugmentations(/*includePersistent*/ false);
    SetState(FTUEStepStateEnum::Complete);
}

void GameFTUEStepInstance::GiveUp(FTUEStepStateEnum state) {
    Destroy();
    SetState(state);
}

// Gives up a step that darkens the screen when its object doesn't appear: the player must not stay locked in the dark.
void GameFTUEStepInstance::OnNothingFound() {
    const auto isDarkening = [](const auto& info) { return dynamic_cast<const ScreenMaskInfo*>(info.get()) != nullptr; };
    // The event can still arrive when the step is no longer Active. AugmentationInfo is set, as
    // ApplyAugmentations listens only then.
    if (m_state != FTUEStepStateEnum::Active || std::ranges::none_of(m_info.AugmentationInfo->Info, isDarkening)) return;
    foundation::LogUtils::ErrorLog("The tutorial has nothing to show, and gives up " + GetStructuredName(), true);
    // The call doesn't come through OnMet, so step and block have to be held here: the block drops
    // the step within GiveUp.
    const auto self = weak_from_this().lock(), block = m_parentBlock.weak_from_this().lock();
    GiveUp(FTUEStepStateEnum::Abandoned);
}

void GameFTUEStepInstance::SetState(FTUEStepStateEnum state) {
    m_state = state;
    // The first step is timed from Active, later ones from their wait: 2 seconds of waiting and 5
    // of activity give 5 for step 0, but 7 for step 1.
    const auto timedFrom = m_stepIndex == 0 ? FTUEStepStateEnum::Active : FTUEStepStateEnum::AwaitingActivation;
    if (state == timedFrom && !m_timeStarted) m_timeStarted = m_services.Clock.UtcNow();
    if (state == FTUEStepStateEnum::Complete || state == FTUEStepStateEnum::Abandoned) m_timeStopped = m_services.Clock.UtcNow();
    OnStateChangedEvent(*this, state);
}

void GameFTUEStepInstance::ApplyAugmentations() {
    if (!m_info.AugmentationInfo) return;
    if (m_info.AugmentationInfo->ClearExistingAugmentationsOnEntry) m_parentBlock.RemoveAugmentations(/*includePersistent*/ false);
    // Listens before the augmentations are added, so that a report made while they are applied
    // isn't missed.
    m_services.Masking.OnNothingFound.Add(this, &GameFTUEStepInstance::OnNothingFound);
    int index = 0;
    for (const auto& augmentation : m_info.AugmentationInfo->Augmentations) {
        const std::string& prefix = augmentation->Persistent() ? m_persistentAugmentationKeyPrefix : m_augmentationKeyPrefix;
        // The index grows even for an augmentation with an identifier, since the argument is
        // worked out regardless: none, "hand", none give [0], [hand] and [2].
        const std::string key = fmt::format("{}[{}]_{}", prefix, augmentation->Identifier().value_or(std::to_string(index++)),
                                            engine::TypeRegistry::NameOf(augmentation->AugmentationInfo()));
        // One augmentation that fails must not keep the others away: the player might be left with a dark screen, and no way on.
        engine::Guarded(key, [&] { m_services.AugmentationService.AddAugmentation(key, augmentation); });
    }
}

void GameFTUEStepInstance::RemoveAugmentations(bool includePersistent) {
    // The closing bracket in the prefix keeps "Intro[1]" from matching "Intro[10]".
    m_services.AugmentationService.RemoveAllAugmentations(m_augmentationKeyPrefix, includePersistent);
    m_services.AugmentationService.RemoveAllAugmentations(m_persistentAugmentationKeyPrefix, includePersistent);
}

void GameFTUEStepInstance::Destroy() {
    // May run twice, from GiveUp and then from the block; the second time finds nothing left.
    RemoveAugmentations(/*includePersistent*/ true);
    DestroyPrerequisites();
}

std::optional<engine::TimeSpan> GameFTUEStepInstance::TimeTaken() const {
    if (!m_timeStarted) return std::nullopt;
    // Without a stop time the current time counts, so the result keeps growing.
    return m_timeStopped.value_or(m_services.Clock.UtcNow()) - *m_timeStarted;
}

std::string GameFTUEStepInstance::GetStructuredName() const {
    return fmt::format("{}[{}]", m_parentBlock.GetStructuredName(), m_stepIndex);
}

std::string GameFTUEStepInstance::GetDebugString() const { return GetStructuredName() + "  State: " + engine::EnumName(m_state); }

}  // namespace tutorial
