/*
 * Tells failed requests from the others, with one overload for each kind of status. Three
 * overloads compare with >=, so their enums must keep the errors together at the end, starting
 * with Error_InvalidTransition.
 */
#pragma once

#include "kit/framework/flow/flow_state.h"
#include "kit/framework/flow/flow_view.h"
#include "kit/framework/flow/flow_view_provider.h"

namespace framework {

class FlowUtils {
public:
    static bool IsError(FlowStateTransitionRequestStatusEnum status) {
        return status >= FlowStateTransitionRequestStatusEnum::Error_InvalidTransition;
    }
    static bool IsError(FlowViewTransitionRequestStatusEnum status) {
        return status >= FlowViewTransitionRequestStatusEnum::Error_InvalidTransition;
    }
    static bool IsError(FSMTransitionRequestResult result) { return result >= FSMTransitionRequestResult::Error_InvalidTransition; }
    // Compares for equality, so Error_NotFound is the one value that counts.
    static bool IsError(FlowViewProviderRequestStatusEnum status) { return status == FlowViewProviderRequestStatusEnum::Error_NotFound; }
};

}  // namespace framework
