// Conditions on the trusted time: how long ago something happened, or whether it is that day.
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/game_account.h"
#include "rules/conditions/game_prerequisite_package.h"
#include "rules/conditions/types/logic_prerequisites.h"

namespace conditions {

using framework::PrerequisitePackage;

namespace {

using Moment = std::optional<engine::DateTime>;

// Gives no moment when the package carries no time, rather than falling back to the device's
// clock.
Moment NowIn(const PrerequisitePackage& parameters) {
    return parameters.Get<engine::DateTime>(GamePrerequisiteParamTypes::k_utcNowPackageKey);
}

// Passes a missing moment on as missing, so callers can hand over the result of a lookup
// unchecked.
Moment SecondsAfter(Moment moment, std::int64_t seconds) {
    return moment ? Moment(*moment + engine::TimeSpan::Seconds(static_cast<double>(seconds))) : std::nullopt;
}

// Compares the present with a moment some time after an occasion: GreaterEqual means that this time has passed.
struct TimeSincePrerequisiteBase : GameComparisonPrerequisite<engine::DateTime> {
    // The present is the left side and the subclasses supply the right one, so GreaterEqual and
    // Less read as "at least this long ago" and "less long ago".
    Moment FirstValue(const PrerequisitePackage& parameters) const override { return NowIn(parameters); }
};

struct TimeSinceInstallPrerequisite : TimeSincePrerequisiteBase {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.TimeSinceInstallPrerequisite";
    std::int64_t TimeSinceInstall = 0;

    // With a TimeSinceInstall of 86400 and GreaterEqual, an install at 10:00 is met from 10:00 the
    // next day on; with Less, it is met until then.
    Moment SecondValue(const PrerequisitePackage& parameters) const override {
        return SecondsAfter(parameters.Get<engine::DateTime>(GamePrerequisiteParamTypes::k_timeOfInstall), TimeSinceInstall);
    }
    // The base call keeps the comparison operator among the fields; the time alone would not say
    // which side of it is wanted.
    void Describe(engine::Fields& f) override {
        GameComparisonPrerequisite::Describe(f);
        f("TimeSinceInstall", TimeSinceInstall);
    }
};

struct TimeSinceAdWatchPrerequisite : TimeSincePrerequisiteBase {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.TimeSinceAdWatchPrerequisite";
    std::int64_t TimeSinceLastAdWatch = 0;

    // If the package has no time of a last ad, there is no second value, so a player who has not
    // watched one is not treated as having watched it long ago.
    Moment SecondValue(const PrerequisitePackage& parameters) const override {
        return SecondsAfter(parameters.Get<engine::DateTime>(GamePrerequisiteParamTypes::k_timeOfLastAdWatch), TimeSinceLastAdWatch);
    }
    void Describe(engine::Fields& f) override {
        GameComparisonPrerequisite::Describe(f);
        f("TimeSinceLastAdWatch", TimeSinceLastAdWatch);
    }
};

struct TimeSinceLastElectiveShopVisitPrerequisite : TimeSincePrerequisiteBase {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.TimeSinceLastElectiveShopVisitPrerequisite";
    // A TimeSpan, unlike the counts of seconds in the other conditions here, so it is added
    // directly and not through SecondsAfter.
    engine::TimeSpan TimeSinceLastElectiveShopVisit;

    // The visit comes from the account's history and not from the package. No account and no
    // recorded visit both end as a missing value.
    Moment SecondValue(const PrerequisitePackage& parameters) const override {
        const auto account = AccountIn(parameters);
        const Moment visit = account ? account->StoreVisitHistory().TryGetLastElectiveStoreVisitTime() : std::nullopt;
        return visit ? Moment(*visit + TimeSinceLastElectiveShopVisit) : std::nullopt;
    }
    void Describe(engine::Fields& f) override {
        GameComparisonPrerequisite::Describe(f);
        f("TimeSinceLastElectiveShopVisit", TimeSinceLastElectiveShopVisit);
    }
};

struct TimeSinceLastPurchasePrerequisite : TimeSincePrerequisiteBase {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.TimeSinceLastPurchasePrerequisite";
    std::int64_t TimeSinceLastPurchase = 0;

    // No account and no purchase both become a missing moment, which SecondsAfter passes on.
    Moment SecondValue(const PrerequisitePackage& parameters) const override {
        const auto account = AccountIn(parameters);
        return SecondsAfter(account ? account->PurchaseHistory().TryGetTimeOfLastPurchase() : std::nullopt, TimeSinceLastPurchase);
    }
    // Tests first whether there is any purchase, as the comparison would log a warning: most players have never bought anything.
    bool IsMet(const PrerequisitePackage& parameters) const override {
        // The order matters: the base's comparison runs only once both moments are known to exist.
        // Without a purchase the result is therefore false for any operator, so Less cannot be
        // used to find players who have never bought anything.
        return FirstValue(parameters) && SecondValue(parameters) && TimeSincePrerequisiteBase::IsMet(parameters);
    }
    void Describe(engine::Fields& f) override {
        GameComparisonPrerequisite::Describe(f);
        f("TimeSinceLastPurchase", TimeSinceLastPurchase);
    }
};

// Holds from the start time to the end time, both included.
struct BetweenTimesPrerequisite : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.BetweenTimesPrerequisite";
    // If EndTime is before StartTime, no moment lies between them; if they are equal, just that
    // one instant does.
    engine::DateTime StartTime, EndTime;

    bool IsMet(const PrerequisitePackage& parameters) const override {
        const Moment now = NowIn(parameters);
        if (!now) foundation::LogUtils::ErrorLog("BetweenTimesPrerequisite: 'UtcNow' not found in prerequisite package params.");
        return *now >= StartTime && *now <= EndTime;
    }
    void Describe(engine::Fields& f) override { f("StartTime", StartTime)("EndTime", EndTime); }
};

// A new condition on time needs its own line here, as the structs above cannot be named from other
// files. The bases that only share code are not registered.
const engine::Registered<TimeSinceInstallPrerequisite> s_timeSinceInstall;
const engine::Registered<TimeSinceAdWatchPrerequisite> s_timeSinceAdWatch;
const engine::Registered<TimeSinceLastElectiveShopVisitPrerequisite> s_timeSinceLastElectiveShopVisit;
const engine::Registered<TimeSinceLastPurchasePrerequisite> s_timeSinceLastPurchase;
const engine::Registered<BetweenTimesPrerequisite> s_betweenTimes;

}  // namespace

}  // namespace conditions
