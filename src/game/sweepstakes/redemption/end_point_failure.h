#pragma once

#include "game/framework/common_scene_services.h"
#include "kit/framework/scenes/screen.h"
#include "kit/framework/scenes/serviced_states.h"
#include "services/promo_play/request_result.h"

namespace sweepstakes {

struct EndPointFailureFlowStateFactory {
    // The one way to show that a request to the partner has failed. Without an answer it is the popup for no connection.
    static framework::FlowState& Create(framework::CommonSceneServices& services, promo_play::RequestResult requestResult);
};

// Says why a request has failed, in a text for that result where the language has one. The result's number and name are shown for
// support.
class FSEndPointFailure : public framework::Screen<framework::Closable<framework::FSServicedBase<framework::CommonSceneServices>>,
                                                   class FMEndPointFailure, class FVEndPointFailure> {
public:
    FSEndPointFailure(framework::CommonSceneServices& services, promo_play::RequestResult requestResult);

protected:
    void OnViewProvided() override;

private:
    const promo_play::RequestResult m_requestResult;
};

}  // namespace sweepstakes
