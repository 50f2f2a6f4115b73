#include "kit/framework/flow/flow_view_provider.h"

#include "kit/framework/flow/flow_view.h"

namespace framework {

engine::Maybe<FlowView> FlowViewProviderRequestStatus::View() const { return m_view.Get(); }

void FlowViewProviderRequestStatus::CompleteWithView(FlowView& view) {
    m_view = view;
    m_status = FlowViewProviderRequestStatusEnum::OK_Complete;
    m_onResult(*this);
}

void FlowViewProviderRequestStatus::SetNotFoundError(std::string errorMessage) {
    m_errorMessage = std::move(errorMessage);
    m_status = FlowViewProviderRequestStatusEnum::Error_NotFound;
    m_onResult(*this);
}

std::shared_ptr<FlowViewProviderRequestStatus> BaseFlowViewProvider::Request(
    const FlowViewProviderRequestStatus::RequestDelegate& onResult) {
    const auto status = std::make_shared<FlowViewProviderRequestStatus>(onResult);
    m_status = status;
    StartRequest();
    return status;
}

}  // namespace framework
