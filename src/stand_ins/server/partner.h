#pragma once

#include "stand_ins/server/call.h"

// What the partner's routes share. Amounts of entries are hundredths.
namespace stand_ins::partner {

// An error in the partner's form: {"error": "EMAIL_IN_USE"}.
Refusal Refused(int status, const char* error);
// An answer that carries a request id.
Answer Reply(const Call& call, const Value& body);
// Refuses with 400 a client that doesn't say which build it is.
void RequireBuildHeaders(const Call& call);
// The claims of the call's token; refuses with 401 without a good one for this use: "access", "play" or "configure".
Value ClaimsOf(const Call& call, const char* use);
// The claims of a player's token. His account is opened with the first call.
Value BearerOf(const Call& call, const char* use);
// The account whose access token the call carries.
std::string AccountOf(const Call& call);
std::string IssueToken(const Call& call, const std::string& account, const char* use, Value claims = Object{});

// One country's sweepstakes in one run of a live event: "Sweepstakes-17.GB". Its rules are the "partner.json" beside that
// event's "event.json".
struct Sweepstakes {
    std::string id, country;
    Value rules;
    engine::DateTime announced, start, entriesEnd, playEnd, redeemEnd;

    // The sweepstakes with that id; refuses the call with 410 when there is none.
    static Sweepstakes Find(const Call& call, const std::string& id);
    bool IsOpenWherePlayerIs(const Call& call) const;
    // Refuses the call before the start of the sweepstakes, after `end`, and for a player in another country.
    void RequireOpenUntil(const Call& call, engine::DateTime end) const;
    std::string GameInstanceOf(const std::string& account) const { return account + "@" + id; }
    std::int64_t Amount(std::string_view rule) const { return Required(rules, rule).AsInteger(); }
};

// What an account has in a sweepstakes, by name: entries ("SE"), stickers, and marks of what it has done.
class Holdings {
public:
    static constexpr const char* k_entries = "SE";

    Holdings(const Call& call, std::string account, std::string event)
        : m_database(call.Db()), m_account(std::move(account)), m_event(std::move(event)) {}

    std::int64_t Of(const std::string& item) const;
    void Add(const std::string& item, std::int64_t amount);

private:
    Database& m_database;
    const std::string m_account, m_event;
};

}  // namespace stand_ins::partner
