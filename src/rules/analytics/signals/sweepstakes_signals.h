#pragma once

#include <string>
#include <vector>

// What the sweepstakes tell of themselves.
namespace analytics {

enum class SweepStakesTokensAddedContext { AMOE, IAP, Won };
enum class SweepStakesTokensRemovedContext { EnteredMinigame };

struct SweepStakesTokensAddedSignal {
    std::string TokenReason;
    std::string TokenType;  // the name that the event gives its tickets
    int TokenAmount = 0;
    int TokenBalance = 0;  // after the change
};

struct SweepStakesTokensRemovedSignal {
    std::string TokenReason;
    std::string TokenType;
    int TokenAmount = 0;
    int TokenBalance = 0;
};

// The player has asked for a prize.
struct SweepStakesRedemptionSignal {
    std::string Status;        // the name of the request's result
    int RedemptionAmount = 0;  // 0 when it failed
    std::vector<std::string> RedeemItemTypes;
    std::string RedeemItemName;
    std::string Context;  // the redeemable's id
};

// The partner has told of the running event.
struct PromoPlayGetActiveEventSignal {
    std::string EventId;
    std::string TimeStamp;  // in the form "31/12/2024 23:59:59"
    std::string RawResponse;
};

}  // namespace analytics
