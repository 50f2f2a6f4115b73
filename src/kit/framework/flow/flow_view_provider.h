#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/listeners.h"
#include "engine/base/ref.h"

namespace framework {

class FlowView;

enum class FlowViewProviderRequestStatusEnum { OK_Complete, OK_InProgress, Error_NotFound };

// How a request for a view stands; its delegate hears when the view is there or cannot be found.
class FlowViewProviderRequestStatus {
public:
    using RequestDelegate = engine::Callback<const FlowViewProviderRequestStatus&>;

    explicit FlowViewProviderRequestStatus(RequestDelegate onResult = {}) : m_onResult(std::move(onResult)) {}

    FlowViewProviderRequestStatusEnum Status() const { return m_status; }
    const std::string& ErrorMessage() const { return m_errorMessage; }
    engine::Maybe<FlowView> View() const;

    // Called by a provider that answers later.
    void SetInProgress() { m_status = FlowViewProviderRequestStatusEnum::OK_InProgress; }
    void CompleteWithView(FlowView& view);
    void SetNotFoundError(std::string errorMessage);

private:
    FlowViewProviderRequestStatusEnum m_status = FlowViewProviderRequestStatusEnum::OK_Complete;
    std::string m_errorMessage;
    engine::Ref<FlowView> m_view;
    RequestDelegate m_onResult;
};

// Where a flow state gets its view from: the loaded scene, a template, a service that keeps views.
class IFlowViewProvider {
public:
    virtual ~IFlowViewProvider() = default;
    // Asks for the view. The delegate may be called before this returns.
    virtual std::shared_ptr<FlowViewProviderRequestStatus> Request(const FlowViewProviderRequestStatus::RequestDelegate& onResult) = 0;
};

// Keeps the status of its latest request, which StartRequest completes at once or later.
class BaseFlowViewProvider : public IFlowViewProvider {
public:
    std::shared_ptr<FlowViewProviderRequestStatus> Request(const FlowViewProviderRequestStatus::RequestDelegate& onResult) override;

protected:
    virtual void StartRequest() = 0;

    std::shared_ptr<FlowViewProviderRequestStatus> m_status;
};

// Makes a view of its own for each request; the views live as long as the provider.
template <class T>
class NewFlowViewProvider : public BaseFlowViewProvider {
protected:
    void StartRequest() override { m_status->CompleteWithView(*m_views.emplace_back(std::make_unique<T>())); }

private:
    std::vector<std::unique_ptr<T>> m_views;
};

}  // namespace framework
