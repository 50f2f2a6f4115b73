#pragma once

#include "engine/base/routine.h"
#include "kit/framework/scenes/serviced_views.h"
#include "kit/presentation/shared_ui/shared_ui_service.h"

namespace framework {

// When a view gives up its say in the HUD: when it has gone, or as soon as it begins to.
enum class SharedUIDismissType { DismissOnExit, DismissOnEntry };

// Whether the flow waits until the view is hidden.
enum class FlowViewDismissMode { Blocking, FireAndForget };

// A view's wishes for the HUD: they hold from when it is about to be seen until it is dismissed, also while it lies in the
// background. It withdraws exactly what it added.
template <class Service, class Preferences>
class SharedUIBids {
public:
    void Add(engine::Maybe<Service> service, const Preferences& preferences) {
        m_present.Withdraw();
        m_present = {service, service->AddBids(preferences)};
    }
    // Adds what a view wants of the HUD. When the view is shown again while it is still being dismissed, the dismissal withdraws
    // only what was added before, and the new wishes stay.
    void Add(engine::Maybe<Service> service, const Preferences& preferences, const FlowView& view) {
        if (view.CurrentState() == FlowView::State::Dismissing) m_leaving = std::exchange(m_present, {});
        Add(service, preferences);
    }
    void Remove() { (m_leaving.service ? m_leaving : m_present).Withdraw(); }

private:
    struct Added {
        engine::Maybe<Service> service;
        presentation::ISharedUIService::Bids bids;

        void Withdraw() {
            if (const auto from = std::exchange(service, nullptr)) from->RemoveBids(bids);
        }
    };
    Added m_present, m_leaving;
};

// A view without an animation of its own that is there when the HUD has made way. SharedUITypes names the scene's HUD.
template <class SceneServicesType, class SharedUITypes>
class FVSharedUI : public FVServicedBase<SceneServicesType> {
public:
    using PreferencesList = typename presentation::SharedUIService<SharedUITypes>::PreferencesList;

    void SetSharedUIDismissType(SharedUIDismissType type) { m_sharedUIDismissType = type; }
    void OnWillForeground() override { m_bids.Add(this->m_services->sharedUIService, SharedUIPrefs(), *this); }
    void OnWontBeSeen() override { m_bids.Remove(); }

protected:
    using Base = FVServicedBase<SceneServicesType>;
    using Transition = FlowView::Transition;

    virtual PreferencesList SharedUIPrefs() const { return {}; }

    void TryDismissSharedUI(SharedUIDismissType source) {
        if (source == m_sharedUIDismissType) m_bids.Remove();
    }

    void StateEntry_Presenting() override {}
    void StateUpdate_Presenting() override {
        if (!this->m_services->sharedUIService->View().IsPlaying()) this->QueueTransition(Transition::CompletePresentation);
    }
    void StateEntry_Dismissing() override { TryDismissSharedUI(SharedUIDismissType::DismissOnEntry); }
    void StateUpdate_Dismissing() override {
        if (!this->m_services->sharedUIService->View().IsPlaying()) this->QueueTransition(Transition::CompleteDismissal);
    }
    void StateExit_Dismissing() override { TryDismissSharedUI(SharedUIDismissType::DismissOnExit); }

private:
    SharedUIBids<presentation::SharedUIService<SharedUITypes>, PreferencesList> m_bids;
    SharedUIDismissType m_sharedUIDismissType = SharedUIDismissType::DismissOnExit;
};

// What animated views with a say in the HUD have in common: presenting and dismissing are routines, stepped once a frame,
// which by default last until both the view's animation and the HUD's have ended.
template <class SceneServicesType>
class FVAnimatedHUDBase : public FVAnimatedServicedBase<SceneServicesType> {
public:
    using FVAnimatedServicedBase<SceneServicesType>::FVAnimatedServicedBase;

    void SetSharedUIDismissType(SharedUIDismissType type) { m_sharedUIDismissType = type; }
    void OnWontBeSeen() override { RemoveSharedUIContestants(); }
    // Hides a popup that has its answer, so that it isn't seen again when the screen above it leaves.
    void Hide() { this->SetObjectActive(false); }

protected:
    using Base = FVAnimatedServicedBase<SceneServicesType>;
    using Transition = FlowView::Transition;

    virtual const presentation::IAnimator& SharedUIAnimator() const = 0;
    virtual void RemoveSharedUIContestants() = 0;

    virtual engine::Routine PresentSequence() {
        this->SetObjectActive(true);
        this->GoToAnimation(this->PresentAnimName());
        while (this->IsAnimating() || SharedUIAnimator().IsPlaying()) co_yield engine::k_nextFrame;
    }
    virtual engine::Routine DismissSequence() {
        while (this->IsAnimating() || SharedUIAnimator().IsPlaying()) co_yield engine::k_nextFrame;
    }
    virtual void TryDismissSharedUI(SharedUIDismissType source) {
        if (source == m_sharedUIDismissType) RemoveSharedUIContestants();
    }

    void StateEntry_Presenting() override { m_sequence = PresentSequence(); }
    void StateUpdate_Presenting() override { StepSequence(Transition::CompletePresentation); }
    void StateExit_Presenting() override { m_sequence = {}; }
    void StateEntry_Dismissing() override {
        Base::StateEntry_Dismissing();
        TryDismissSharedUI(SharedUIDismissType::DismissOnEntry);
        m_sequence = DismissSequence();
    }
    void StateUpdate_Dismissing() override { StepSequence(Transition::CompleteDismissal); }
    void StateExit_Dismissing() override {
        m_sequence = {};
        Base::StateExit_Dismissing();
        TryDismissSharedUI(SharedUIDismissType::DismissOnExit);
    }

    void StepSequence(Transition whenEnded) {
        if (!m_sequence.Step()) this->QueueTransition(whenEnded);
    }

    engine::Routine m_sequence;  // the running presentation or dismissal
    SharedUIDismissType m_sharedUIDismissType = SharedUIDismissType::DismissOnExit;
};

// An animated view whose code says what it wants of the HUD.
template <class SceneServicesType, class SharedUITypes>
class FVAnimatedSharedUI : public FVAnimatedHUDBase<SceneServicesType> {
public:
    using FVAnimatedHUDBase<SceneServicesType>::FVAnimatedHUDBase;
    using PreferencesList = typename presentation::SharedUIService<SharedUITypes>::PreferencesList;

    void OnWillForeground() override { m_bids.Add(this->m_services->sharedUIService, SharedUIPrefs(), *this); }

protected:
    virtual PreferencesList SharedUIPrefs() const { return {}; }

    const presentation::IAnimator& SharedUIAnimator() const override { return this->m_services->sharedUIService->View(); }
    void RemoveSharedUIContestants() override { m_bids.Remove(); }

private:
    SharedUIBids<presentation::SharedUIService<SharedUITypes>, PreferencesList> m_bids;
};

// An animated view whose template says what it wants of the HUD: its component provides the preferences, for whichever HUD the scene has.
template <class FlowMonoType, class SceneServicesType>
class FVAnimatedArbitratedUI : public FVAnimatedHUDBase<SceneServicesType> {
public:
    explicit FVAnimatedArbitratedUI(FlowMonoType& mono) : FVAnimatedHUDBase<SceneServicesType>(mono), m_preferencesProvider(mono) {}

    void SetDismissMode(FlowViewDismissMode mode) { m_dismissMode = mode; }
    // Whether the dismissal doesn't wait for the HUD.
    void SetIgnoreSharedUIDismissal(bool ignore) { m_ignoreSharedUIDismissal = ignore; }
    // Whether the next dismissal, and only that one, shows nothing and leaves the HUD alone: for a view hidden already.
    void SetSkipDismissCeremony(bool skip) { m_skipDismissCeremony = skip; }
    virtual void HideImmediately() {
        this->m_sequence = {};
        this->SetObjectActive(false);
        TryDismissSharedUI(this->m_sharedUIDismissType);
    }

    void OnWillForeground() override { m_bids.Add(this->m_services->sharedUI, m_preferencesProvider->ArbitrationPreferences(), *this); }

protected:
    using Base = FVAnimatedHUDBase<SceneServicesType>;
    using Base::TryDismissSharedUI;

    const presentation::IAnimator& SharedUIAnimator() const override { return this->m_services->sharedUI->View(); }
    void RemoveSharedUIContestants() override { m_bids.Remove(); }

    engine::Routine DismissSequence() override {
        while (this->IsAnimating() || (!m_ignoreSharedUIDismissal && SharedUIAnimator().IsPlaying())) co_yield engine::k_nextFrame;
    }

    void StateEntry_Presenting() override {
        if (m_hidingByItself) m_hidingByItself->Stop();
        Base::StateEntry_Presenting();
    }
    void StateEntry_Dismissing() override {
        if (m_skipDismissCeremony) return;
        Base::StateEntry_Dismissing();
        if (m_dismissMode == FlowViewDismissMode::FireAndForget) {
            this->m_sequence = {};
            m_hidingByItself = this->m_fmMono->StartRoutine(HideByItself());
        }
    }
    void StateExit_Dismissing() override {
        if (!m_skipDismissCeremony) {
            this->m_sequence = {};
            if (m_dismissMode == FlowViewDismissMode::Blocking) this->SetObjectActive(false);
            TryDismissSharedUI(SharedUIDismissType::DismissOnExit);
        }
        m_skipDismissCeremony = false;
    }

private:
    // Hides the view by a routine on its component, while the flow goes on.
    engine::Routine HideByItself() {
        co_yield DismissSequence();
        this->SetObjectActive(false);
    }

    const engine::Ref<FlowMonoType> m_preferencesProvider;
    SharedUIBids<presentation::ISharedUIService, presentation::ArbitrationPreferencesList> m_bids;
    std::shared_ptr<engine::RoutineHandle> m_hidingByItself;
    FlowViewDismissMode m_dismissMode = FlowViewDismissMode::Blocking;
    bool m_ignoreSharedUIDismissal = false;
    bool m_skipDismissCeremony = false;
};

}  // namespace framework
