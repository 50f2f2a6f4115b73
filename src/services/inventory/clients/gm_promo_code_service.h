/*
 * Declares the service that looks up and claims promo codes, with the status and details it
 * returns; Undefined is the result when an answer fits no other status.
 */
#pragma once

#include <optional>

#include "engine/base/date_time.h"
#include "engine/base/task.h"
#include "engine/data/value.h"

namespace backend {
class ServiceBase;
}

namespace inventory {

enum class PromoCodeStatus {
    Undefined,
    Claimed,
    UnclaimableAlreadyClaimed,
    ServerNotReachable,
    InvalidPromoCode,
    UnclaimableNoRemainingUses,
    UnclaimableExpired,
    Claimable
};

struct PromoCodeData {
    struct Period {
        engine::DateTime Start;
        std::optional<engine::DateTime> End;

        bool IsUnending() const { return !End; }
    };

    // Has to stay the first member, because GetDetails initialises it by position.
    PromoCodeStatus Status{};
    engine::Value Payload;  // what the player gets for the code
    // Empty if the answer holds no promo code, which differs from a period without an End.
    std::optional<Period> Timing;
};

// Codes that players type in. Every outcome is a status.
class GmPromoCodeService : public engine::Living {
public:
    explicit GmPromoCodeService(backend::ServiceBase& service) : m_service(service) {}

    engine::Task<PromoCodeData> GetDetails(std::string promoCode);
    engine::Task<PromoCodeStatus> Claim(std::string promoCode);

private:
    backend::ServiceBase& m_service;
};

}  // namespace inventory
