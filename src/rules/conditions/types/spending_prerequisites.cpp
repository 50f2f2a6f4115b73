// Conditions on what the player has spent, or could spend.
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/account/game_account.h"
#include "rules/conditions/game_prerequisite_package.h"
#include "rules/conditions/types/logic_prerequisites.h"
#include "rules/inventory/play_on_service.h"

namespace conditions {

using framework::PrerequisitePackage;

namespace {

// Compares the flag with SpenderStatus instead of just testing it, so the same condition can also
// select players who are marked as no spenders.
struct SpenderPrerequisite : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.SpenderPrerequisite";
    bool SpenderStatus = false;

    bool IsMet(const PrerequisitePackage& parameters) const override {
        return parameters.GetBool(GamePrerequisiteParamTypes::k_spender) == SpenderStatus;
    }
    void Describe(engine::Fields& f) override { f("SpenderStatus", SpenderStatus); }
};

struct TotalSpendPrerequisite : GameComparisonPrerequisite<double> {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.TotalSpendPrerequisite";
    double TotalSpendUSD = 0;
    std::int64_t PeriodInSeconds = 0;  // 0 for all time

    // The sum is taken up to the package's time, not the device's clock: a PeriodInSeconds of
    // 86400 asks for the day before that time. Without an account or a time there is no value,
    // which differs from a spending of 0.
    std::optional<double> FirstValue(const PrerequisitePackage& parameters) const override {
        const auto account = AccountIn(parameters);
        const auto now = parameters.Get<engine::DateTime>(GamePrerequisiteParamTypes::k_utcNowPackageKey);
        if (!account || !now) return std::nullopt;
        const auto period = engine::TimeSpan::Seconds(static_cast<double>(PeriodInSeconds));
        return account->PurchaseHistory().GetTotalUSDValueOfPurchasesWithinPeriod(*now, period);
    }
    std::optional<double> SecondValue(const PrerequisitePackage&) const override { return TotalSpendUSD; }
    void Describe(engine::Fields& f) override {
        // The base adds the comparison operator; without this call it would be missing from the
        // described fields.
        GameComparisonPrerequisite::Describe(f);
        f("TotalSpendUSD", TotalSpendUSD)("PeriodInSeconds", PeriodInSeconds);
    }
};

// Whether the average of the latest purchases lies in a range. Which range counts depends on how long ago the last one was.
struct AverageSpendRangePrerequisite : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.AverageSpendRangePrerequisite";

    // A range of average spending. A limit of 0 doesn't count.
    struct Range {
        // MoreThan is exclusive and UpTo inclusive, so neighbouring ranges don't overlap: with 1
        // to 5 and 5 to 10, an average of exactly 5 belongs to the first.
        double MaxSecondsSinceLastPurchase = 0, MoreThan = 0, UpTo = 0;

        void Describe(engine::Fields& f) {
            f("MaxSecondsSinceLastPurchase", MaxSecondsSinceLastPurchase)("MoreThan", MoreThan)("UpTo", UpTo);
        }
    };
    // The order counts, as the first range with a fitting age is taken. Put shorter ages first and
    // an age of 0, which fits any time, last; ranges behind it are never reached.
    engine::List<Range> Ranges;
    int MinPurchases = 0, MaxPurchases = 0;

    bool IsMet(const PrerequisitePackage& parameters) const override {
        const auto account = AccountIn(parameters);
        const auto now = parameters.Get<engine::DateTime>(GamePrerequisiteParamTypes::k_utcNowPackageKey);
        if (!account || !now) return false;

        const auto lastPurchase = account->PurchaseHistory().TryGetTimeOfLastPurchase();
        // A player without a purchase gets an age of 2 to the power of 63 seconds, so ordinary age
        // limits don't fit and a range with an age of 0 does.
        const double seconds = lastPurchase ? (*now - *lastPurchase).TotalSeconds() : 0x1p63;
        // With ages of 86400, 604800 and 0, a purchase 100000 seconds ago skips the first range
        // and takes the second. If the average then fails the second range, the third is not
        // tried.
        const auto range = std::find_if(Ranges.begin(), Ranges.end(), [&](const Range& candidate) {
            return candidate.MaxSecondsSinceLastPurchase == 0 || candidate.MaxSecondsSinceLastPurchase >= seconds;
        });
        if (range == Ranges.end()) return false;

        // If there is no average it counts as 0, which passes an UpTo of 5 but fails a MoreThan of
        // 1.
        const double average = account->PurchaseHistory().TryGetAverageUSDValueOfLastPurchases(MinPurchases, MaxPurchases).value_or(0);
        return (range->MoreThan == 0 || average > range->MoreThan) && (range->UpTo == 0 || average <= range->UpTo);
    }
    void Describe(engine::Fields& f) override { f("Ranges", Ranges)("MinPurchases", MinPurchases)("MaxPurchases", MaxPurchases); }
};

// Whether the player can pay for the next offer of more moves. Past the last offer it is never met.
struct CanAffordPlayOnPrerequisite : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.CanAffordPlayOnPrerequisite";
    bool TargetValue = false;

    // A missing account, app or service gives false whatever TargetValue is. So TargetValue false
    // means that an offer exists and the player cannot pay for it.
    bool IsMet(const PrerequisitePackage& parameters) const override {
        const auto account = AccountIn(parameters);
        const auto app = framework::AppMono::Instance();
        const auto playOn = app ? app->GetServiceManager().GetService<inventory::PlayOnService>() : nullptr;
        if (!account || !playOn) return false;

        const auto& offers = playOn->Settings().TransactionSettings;
        const int bought = account->CurrentMatchLevelStatsCounter().GetStat(account::CurrentMatchGameLevelStatsEnum::NumPlayOnsPurchased);
        // The number already bought is also the index of the next offer: after 1 purchase it is
        // offers[1], and with 3 offers a count of 3 ends here. The check must stay before the cast
        // below, which would turn a negative count into a huge index.
        if (bought < 0 || bought >= offers.Count()) return false;
        const account::InventoryItem& cost = offers[static_cast<std::size_t>(bought)].Cost;
        // Having exactly the cost is enough. The quantity is that of the item type the offer asks
        // for, so offers may differ in what they are paid with.
        return (account->Inventory().GetQuantity(cost.InventoryType()) >= cost.Amount()) == TargetValue;
    }
    void Describe(engine::Fields& f) override { f("TargetValue", TargetValue); }
};

const engine::Registered<SpenderPrerequisite> s_spender;
const engine::Registered<TotalSpendPrerequisite> s_totalSpend;
const engine::Registered<AverageSpendRangePrerequisite> s_averageSpendRange;
const engine::Registered<CanAffordPlayOnPrerequisite> s_canAffordPlayOn;

}  // namespace

}  // namespace conditions
