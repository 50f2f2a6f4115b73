#pragma once

#include <memory>
#include <string>

#include "engine/base/life.h"
#include "kit/analytics/flow_state_analytics_signal_builder.h"
#include "kit/framework/flow/fs_base.h"
#include "kit/framework/scenes/scene_services.h"
#include "kit/framework/scenes/transition_service.h"

namespace framework {

// A view that works with the services of its state's scene.
template <class SceneServicesType>
class IFVServicedBase {
public:
    virtual ~IFVServicedBase() = default;
    virtual void SetServices(SceneServicesType& services) = 0;
};

// A flow state with its scene's services. Its view gets them before it is initialised.
template <class SceneServicesType>
class FSServicedBase : public FSBase {
public:
    explicit FSServicedBase(SceneServicesType& services) : m_services(services) {}

protected:
    // Makes another state of this scene, with the same services: Stack()->Push(NewState<FSShop>("Dice"));
    template <class StateType, class... Args>
    StateType& NewState(Args&&... args) {
        return m_services.life->template New<StateType>(m_services, std::forward<Args>(args)...);
    }

    void OnViewProvided() override {
        if (auto* view = dynamic_cast<IFVServicedBase<SceneServicesType>*>(m_view.Get())) view->SetServices(m_services);
        FSBase::OnViewProvided();
    }

    SceneServicesType& m_services;
};

// A flow state that can load other scenes through its services' transitionService. If SendAnalytics says so, it tells analytics how
// it was seen and left.
template <class SceneServicesType>
class FSCommonServicedBase : public FSServicedBase<SceneServicesType> {
public:
    using FSServicedBase<SceneServicesType>::FSServicedBase;
    using Step = TransitionService::Step;

protected:
    using Base = FSServicedBase<SceneServicesType>;

    virtual bool SendAnalytics() const { return false; }
    virtual std::string AnalyticsContext() const { return "default"; }
    virtual std::string AnalyticsFlowStateName() const { return this->Name(); }
    virtual std::unique_ptr<analytics::FlowStateAnalyticsSignalBuilder> CreateAnalyticsSignalBuilder(SignalService& signals) {
        return std::make_unique<analytics::FlowStateAnalyticsSignalBuilder>(signals, AnalyticsFlowStateName(), AnalyticsContext());
    }

    // Builds this state's analytics signal; throws for a state that sends none. The builder is made at its first use, so
    // constructors can use it too.
    analytics::FlowStateAnalyticsSignalBuilder& AnalyticsBuilder() {
        if (!SendAnalytics()) throw engine::Error(this->Name() + " sends no analytics");
        if (!m_analyticsSignalBuilder) m_analyticsSignalBuilder = CreateAnalyticsSignalBuilder(*this->m_services.signalProvider);
        return *m_analyticsSignalBuilder;
    }

    void LoadNewScene(const std::string& scene, Step preLoad = nullptr, Step postLoad = nullptr) {
        EndAnalytics();
        this->m_services.transitionService->LoadScene(scene, std::move(preLoad), std::move(postLoad));
    }
    void LoadNewSceneWithTransition(const std::string& scene) {
        EndAnalytics();
        this->m_services.transitionService->LoadSceneWithTransition(scene);
    }
    void LoadNewSceneWithTransitionWithoutPreLoadStep(const std::string& scene) {
        EndAnalytics();
        this->m_services.transitionService->LoadNewSceneWithTransitionWithoutPreLoadStep(scene);
    }

    // Loads another scene from an active state. The state becomes busy, so that it handles nothing more while the old scene lives on. If
    // the load fails, it is active again.
    void LoadNewSceneFromActiveFlowState(const std::string& scene, Step preLoad = nullptr, Step postLoad = nullptr) {
        LoadNewScene(scene, std::move(preLoad), std::move(postLoad));
        WaitForNewScene();
    }
    void LoadNewSceneWithTransitionFromActiveFlowState(const std::string& scene) {
        LoadNewSceneWithTransition(scene);
        WaitForNewScene();
    }
    void LoadNewSceneWithTransitionFromActiveFlowStateWithoutPreLoadStep(const std::string& scene) {
        LoadNewSceneWithTransitionWithoutPreLoadStep(scene);
        WaitForNewScene();
    }

    void StateUpdate_Busy() override {
        if (!m_isWaitingForNewScene || this->m_services.transitionService->IsLoading()) return;
        m_isWaitingForNewScene = false;
        this->TryUnbusy();
    }

    void StateEntry_Attaching() override {
        if (SendAnalytics()) AnalyticsBuilder().OnEntered();
        Base::StateEntry_Attaching();
    }
    void StateEntry_Backgrounding() override {
        if (m_analyticsSignalBuilder) m_analyticsSignalBuilder->OnBackgrounded();
        Base::StateEntry_Backgrounding();
    }
    void StateEntry_Foregrounding() override {
        if (m_analyticsSignalBuilder) m_analyticsSignalBuilder->OnForegrounded();
        Base::StateEntry_Foregrounding();
    }
    void StateEntry_Detaching() override {
        EndAnalytics();
        Base::StateEntry_Detaching();
    }

private:
    void EndAnalytics() {
        if (m_analyticsSignalBuilder) m_analyticsSignalBuilder->OnExited();
    }
    void WaitForNewScene() {
        m_isWaitingForNewScene = true;
        this->TryBusy();
    }

    std::unique_ptr<analytics::FlowStateAnalyticsSignalBuilder> m_analyticsSignalBuilder;
    bool m_isWaitingForNewScene = false;
};

}  // namespace framework
