#pragma once

#include "game/conflicts/conflict_flow_bases.h"
#include "game/conflicts/conflict_views.h"

// The conflict that arises when a remote save meets, during play, what another device has saved. The flow is pushed as its first state, and
// ends by entering the game anew, or by popping itself when the backend can't be asked.
namespace conflicts {

class FSAwaitConcurrentPlayConflictResolutionSync
    : public framework::Screen<FSAwaitConflictResolutionSyncBase, framework::LoadedWhenNeeded<FMConflictWait>> {
public:
    using Screen::Screen;

protected:
    void OnOptionsReadyForUserSelection() override;
    void OnNoConflictOrAutoResolvedConflict() override { SwapTo<FSReEnterGame>(); }
    void OnFailure() override;
};

class FSConcurrentPlayConflictResolution : public FSConflictResolutionBase {
public:
    using FSConflictResolutionBase::FSConflictResolutionBase;

protected:
    void OnOptionConfirmed() override;
};

class FSConcurrentPlayConflictResolutionConfirmation : public FSConflictResolutionConfirmationBase {
public:
    using FSConflictResolutionConfirmationBase::FSConflictResolutionConfirmationBase;

protected:
    void OnOptionConfirmed() override;
    void OnCancel() override { SwapTo<FSConcurrentPlayConflictResolution>(); }
};

class FSAwaitConcurrentPlayConflictResolution
    : public framework::Screen<FSAwaitConflictResolutionBase, framework::LoadedWhenNeeded<FMConflictWait>> {
public:
    using Screen::Screen;

protected:
    std::optional<bool> HasSucceeded() override;
    void OnEnded(bool hasSucceeded) override;

private:
    bool m_hasToldOfFailure = false;
};

}  // namespace conflicts
