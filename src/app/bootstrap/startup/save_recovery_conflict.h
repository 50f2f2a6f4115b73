#pragma once

#include "app/bootstrap/startup/startup_scene_services.h"
#include "game/conflicts/conflict_flow_bases.h"
#include "game/conflicts/conflict_views.h"

// The steps after a conflict at the start: a save that was sent again has met one, or the device's save was damaged. However that ends, the
// start goes on where it was.
namespace bootstrap {

// One of the conflict's steps, which knows the way back into the start's chain.
template <class Base>
class FSSaveRecoveryStep : public Base {
public:
    explicit FSSaveRecoveryStep(StartupSceneServices& services, conflicts::ConflictFlow flow = {})
        : Base(services, std::move(flow)), m_startupServices(services) {}

protected:
    template <class Next>
    void GoOnWith() {
        this->SwapTo(m_startupServices.life->template New<Next>(m_startupServices, this->m_flow));
    }

    StartupSceneServices& m_startupServices;
};

class FSAwaitSaveRecoveryConflictResolutionSync : public framework::Screen<FSSaveRecoveryStep<conflicts::FSAwaitConflictResolutionSyncBase>,
                                                                           framework::LoadedWhenNeeded<conflicts::FMConflictWaitAtStart>> {
public:
    using Screen::Screen;

protected:
    void OnOptionsReadyForUserSelection() override;
    void OnNoConflictOrAutoResolvedConflict() override;
    void OnFailure() override;
};

class FSSaveRecoveryConflictResolution : public FSSaveRecoveryStep<conflicts::FSConflictResolutionBase> {
public:
    using FSSaveRecoveryStep::FSSaveRecoveryStep;

protected:
    void OnOptionConfirmed() override;
};

class FSSaveRecoveryConflictResolutionConfirmation : public FSSaveRecoveryStep<conflicts::FSConflictResolutionConfirmationBase> {
public:
    using FSSaveRecoveryStep::FSSaveRecoveryStep;

protected:
    void OnOptionConfirmed() override;
    void OnCancel() override { GoOnWith<FSSaveRecoveryConflictResolution>(); }
};

class FSAwaitSaveRecoveryConflictResolution : public framework::Screen<FSSaveRecoveryStep<conflicts::FSAwaitConflictResolutionBase>,
                                                                       framework::LoadedWhenNeeded<conflicts::FMConflictWaitAtStart>> {
public:
    using Screen::Screen;

protected:
    void OnEnded(bool hasSucceeded) override;
};

// Loads the chosen account. The start has loaded one already, and would save that one over it.
class FSSaveRecoveryReload : public FSSaveRecoveryStep<conflicts::FSReloadAccount> {
public:
    using FSSaveRecoveryStep::FSSaveRecoveryStep;

protected:
    void OnReloaded() override;
};

}  // namespace bootstrap
