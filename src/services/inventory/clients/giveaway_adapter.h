/*
 * Defines the requests, results and interface for registering a player in a giveaway, asking
 * whether they are registered and setting their number of tickets. Each operation has a status
 * enum of its own, since the outcomes differ.
 */
#pragma once

#include <string>

#include "engine/base/task.h"

namespace engine {
class Fields;
}

namespace inventory {

enum class GiveawayStatus { None, Success, AlreadyRegistered, InvalidEmail, ServerNotReachable, EmailAlreadyRegistered };
enum class GiveawayRegisteredStatus { None, NotRegistered, Registered, ServerNotReachable };
enum class GiveawaySetTicketsStatus { None, NotRegistered, Success, ServerNotReachable };

struct RegisterGiveawayRequest {
    std::string name;
    std::string email;
    bool marketingUsageConsent = false;

    void Describe(engine::Fields& f);
    bool operator==(const RegisterGiveawayRequest&) const = default;
};

struct SetGiveawayTicketsRequest {
    int tickets = 0;

    void Describe(engine::Fields& f);
    bool operator==(const SetGiveawayTicketsRequest&) const = default;
};

struct GiveawayState {
    // None until it is set, since None is the enum's first value.
    GiveawayRegisteredStatus Status{};
    int Tickets = 0;
};

// How an event's prize draw talks to whoever holds it. The event knows the addresses. Every outcome is a status.
class IGiveawayAdapter {
public:
    virtual ~IGiveawayAdapter() = default;

    // Request and url come by value, so an implementation that is a coroutine owns them across its
    // suspensions.
    virtual engine::Task<GiveawayStatus> Register(RegisterGiveawayRequest request, std::string url) = 0;
    virtual engine::Task<GiveawayState> GetRegistrationState(std::string url) = 0;
    virtual engine::Task<GiveawaySetTicketsStatus> SetTickets(SetGiveawayTicketsRequest request, std::string url) = 0;
};

}  // namespace inventory
