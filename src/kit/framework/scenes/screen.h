#pragma once

#include <concepts>
#include <memory>
#include <type_traits>
#include <utility>

#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/flow/scene_view_providers.h"

namespace framework {

// A flow state that "Close" takes off the stack.
template <class Base>
class Closable : public Base {
public:
    using Base::Base;

protected:
    IFlowMessage::ProcessResult ProcessMessage(const IFlowMessage& message) override {
        if (message.AsString() != "Close") return Base::ProcessMessage(message);
        this->Stack()->Pop();
        return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
};

// A flow state that has a view. It says once which component shows it, and names the view's class if it has something to tell it:
//
//     class FSTaxPopup : public framework::Screen<FSWorldBase, FMTaxPopup, FVTaxPopup> { … View()->PayTax(…);
//
// The component stands in the scene. A view that is found or made otherwise has its provider in the component's place, which is
// made with the scene's services or with nothing. Whoever creates the state must know the component, so when only the state's
// source file does, that is also where its constructor stands.
template <class Base, class Source, class ViewType = std::remove_pointer_t<decltype(std::declval<const Base&>().View().Get())>>
class Screen : public Base {
public:
    template <class SceneServicesType, class... Args>
    explicit Screen(SceneServicesType& services, Args&&... args) : Base(services, std::forward<Args>(args)...) {
        if constexpr (!std::derived_from<Source, IFlowViewProvider>) {
            this->m_viewProvider = std::make_unique<FindMonoInSceneViewProvider<Source>>(*services.stage);
        } else if constexpr (std::constructible_from<Source, SceneServicesType&>) {
            this->m_viewProvider = std::make_unique<Source>(services);
        } else {
            this->m_viewProvider = std::make_unique<Source>();
        }
    }

    // The state's view; none before it is provided, and when it is of another class.
    engine::Maybe<ViewType> View() const { return this->template ViewAs<ViewType>(); }

protected:
    Source& Mono() const { return *this->m_services.stage->template Find<Source>(); }
};

}  // namespace framework
