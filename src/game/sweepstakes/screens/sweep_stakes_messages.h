#pragma once

#include <memory>

#include "kit/framework/flow/flow_message.h"
#include "services/promo_play/request_result.h"

namespace inventory {
class ItemBase;
}

namespace sweepstakes {

// A screen for which a screen that lies over it can leave a message. It handles the message when it is on top again.
class IBackgroundedStateMessageReceiver {
public:
    virtual ~IBackgroundedStateMessageReceiver() = default;
    virtual const std::shared_ptr<const framework::IFlowMessage>& PendingMessageFromChildState() const = 0;
    // Leaves a message, in place of an earlier one.
    virtual void SetPendingMessage(std::shared_ptr<const framework::IFlowMessage> message) = 0;
};

class FISweepStakeEndPointFailMessage : public framework::StringFlowMessage {
public:
    explicit FISweepStakeEndPointFailMessage(promo_play::RequestResult result) : StringFlowMessage("Fail"), RequestResult(result) {}

    const promo_play::RequestResult RequestResult;
};

class FISweepStakePickerRewardMessage : public framework::StringFlowMessage {
public:
    explicit FISweepStakePickerRewardMessage(std::shared_ptr<inventory::ItemBase> item)
        : StringFlowMessage("SweepStakePickerReward"), Item(std::move(item)) {}

    const std::shared_ptr<inventory::ItemBase> Item;  // none for a card that has ended without a prize
};

}  // namespace sweepstakes
