#pragma once

#include <functional>
#include <typeindex>

#include "engine/base/ordered.h"
#include "engine/base/type_name.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/flow_view_mono.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "kit/framework/services/service.h"
#include "services/content/game_content_service.h"

namespace conditions {
class PrerequisitePackageProviderService;
}

namespace experiments {
class GameExperimentsService;
}

namespace framework {

class PrerequisiteCollectionSO;

// Holds the view components that a scene lists, and finds them by class. Of two of one class the later one counts.
class FlowViewMonoProviderService : public engine::Component, public IService {
public:
    template <class T>
    engine::Maybe<T> TryGetFlowViewMono() const {
        return dynamic_cast<T*>(Find(typeid(T)));
    }

    void Describe(engine::Fields& f) override;

private:
    IFlowViewMono* Find(const std::type_info& type) const;

    engine::List<engine::Ref<IFlowViewMono>> m_flowViewMonos;
};

// Finds the scene's component of class T and has a view made for it.
template <class T>
class FlowViewMonoFromServiceProvider : public BaseFlowViewProvider {
public:
    using CreateFlowViewDelegate = std::function<FlowView&(T&)>;

    FlowViewMonoFromServiceProvider(const FlowViewMonoProviderService& service, CreateFlowViewDelegate createFlowView)
        : m_service(service), m_createFlowView(std::move(createFlowView)) {}

protected:
    void StartRequest() override {
        if (!m_createFlowView) {
            m_status->SetNotFoundError("No creation delegate set for flow view");
        } else if (const auto mono = m_service.TryGetFlowViewMono<T>()) {
            m_status->CompleteWithView(m_createFlowView(*mono));
        } else {
            m_status->SetNotFoundError("Could not find object of type " + engine::FullTypeName(typeid(T)) + " in provider.");
        }
    }

private:
    const FlowViewMonoProviderService& m_service;
    const CreateFlowViewDelegate m_createFlowView;
};

// Finds the scene's component of class T, which makes its view itself.
template <class T>
class RequestFromServiceViewProvider : public FlowViewMonoFromServiceProvider<T> {
public:
    explicit RequestFromServiceViewProvider(const FlowViewMonoProviderService& service)
        : FlowViewMonoFromServiceProvider<T>(service, [](T& mono) -> FlowView& { return mono.GetFlowView(); }) {}
};

// Takes the view component that stands in the scene, active or not. Only when there is none, loads its template.
template <class T>
class FlowViewMonoSceneOrCASProvider : public LoadFromCASViewProvider {
public:
    using LoadFromCASViewProvider::LoadFromCASViewProvider;

protected:
    void StartRequest() override {
        if (const auto mono = m_stage.Find<T>()) return m_status->CompleteWithView(mono->GetFlowView());
        LoadFromCASViewProvider::StartRequest();
        if (m_status->View() && !m_stage.Find<T>())
            foundation::LogUtils::WarningLog(m_path + " has no " + engine::SimpleTypeName(typeid(T)) + " on its root");
    }
};

// Takes the component T from the scene or else loads its template, whose path is T::k_casPath.
template <class T>
class LoadedWhenNeeded : public FlowViewMonoSceneOrCASProvider<T> {
public:
    explicit LoadedWhenNeeded(const auto& services)
        : FlowViewMonoSceneOrCASProvider<T>(*services.stage, services.gameContentService->CAS(), T::k_casPath) {}
};

// One of several looks of a view, meant for the players in one group of an experiment. A look that names neither is for all other
// players.
class IExperimentFlowMonoVariant {
public:
    virtual ~IExperimentFlowMonoVariant() = default;
    virtual const std::string& TargetExperiment() const = 0;
    virtual const std::string& TargetGroup() const = 0;
};

// One of several looks of a view, used when its conditions are met. A look without conditions is used at all other times.
class IFlowMonoVariantPrerequisites {
public:
    virtual ~IFlowMonoVariantPrerequisites() = default;
    virtual engine::Maybe<const PrerequisiteCollectionSO> Prerequisites() const = 0;
};

enum class VariantFit { Unfit, Fallback, Chosen };
VariantFit FitOf(const IExperimentFlowMonoVariant& variant, const experiments::GameExperimentsService& experiments);
VariantFit FitOf(const IFlowMonoVariantPrerequisites& variant, conditions::PrerequisitePackageProviderService& packages);

// Takes the scene's first variant that is meant for this player, or else the last one that is meant for everybody.
template <class T, class Judge>
class FlowViewMonoVariantProvider : public FindMonoInSceneViewProvider<T> {
public:
    FlowViewMonoVariantProvider(engine::Stage& stage, Judge& judge)
        : FindMonoInSceneViewProvider<T>(stage), m_searchedStage(stage), m_judge(judge) {}

protected:
    engine::Maybe<T> FindMono() override {
        engine::Maybe<T> fallback;
        for (T* variant : m_searchedStage.FindAll<T>()) {
            const VariantFit fit = FitOf(*variant, m_judge);
            if (fit == VariantFit::Chosen) return variant;
            if (fit == VariantFit::Fallback) fallback = variant;
        }
        return fallback;
    }

private:
    engine::Stage& m_searchedStage;
    Judge& m_judge;
};

template <class T>
using FlowViewMonoExperimentVariantProvider = FlowViewMonoVariantProvider<T, const experiments::GameExperimentsService>;
template <class T>
using FlowViewMonoPrerequisiteVariantProvider = FlowViewMonoVariantProvider<T, conditions::PrerequisitePackageProviderService>;

}  // namespace framework
