// Conditions on what the account remembers: statistics, the inventory, tags, groups of experiments, the tutorial's progress.
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "rules/account/game_account.h"
#include "rules/conditions/game_prerequisite_package.h"
#include "rules/conditions/types/logic_prerequisites.h"
#include "rules/experiments/game_account_experiment_save.h"

namespace conditions {

using framework::PrerequisitePackage;

namespace {

// Compares a number of the account with a fixed one.
struct AccountNumberPrerequisiteBase : GameComparisonPrerequisite<int> {
    int Target = 0;

    virtual int NumberOf(account::GameAccount& account) const = 0;
    std::optional<int> FirstValue(const PrerequisitePackage& parameters) const override {
        const auto account = AccountIn(parameters);
        return account ? std::optional(NumberOf(*account)) : std::nullopt;
    }
    std::optional<int> SecondValue(const PrerequisitePackage&) const override { return Target; }
};

struct StatsComparisonPrerequisite : AccountNumberPrerequisiteBase {
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.StatsComparisonPrerequisite";
    account::GameStatsEnum StatKey{};

    int NumberOf(account::GameAccount& account) const override { return account.StatsCounter().GetStat(StatKey); }
    void Describe(engine::Fields& f) override {
        GameComparisonPrerequisite::Describe(f);
        f("StatKey", StatKey)("StatValue", Target);
    }
};

template <account::GameStatsEnum Stat>
struct FixedStatPrerequisiteBase : AccountNumberPrerequisiteBase {
    std::string StatKey;  // stands in the data, but is ignored: the class says which statistic counts

    int NumberOf(account::GameAccount& account) const override { return account.StatsCounter().GetStat(Stat); }
    void Describe(engine::Fields& f) override {
        GameComparisonPrerequisite::Describe(f);
        f("StatKey", StatKey)("StatValue", Target);
    }
};

struct ConsecutiveMatchesWonPrerequisite : FixedStatPrerequisiteBase<account::GameStatsEnum::NumConsecutiveMatchesWon> {
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.ConsecutiveMatchesWonPrerequisite";
};

struct ConsecutiveMatchesLostPrerequisite : FixedStatPrerequisiteBase<account::GameStatsEnum::NumConsecutiveMatchesLost> {
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.ConsecutiveMatchesLostPrerequisite";
};

struct InventoryBalancePrerequisite : AccountNumberPrerequisiteBase {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.InventoryBalancePrerequisite";
    account::InventoryTypeEnum InventoryType{};

    int NumberOf(account::GameAccount& account) const override { return account.Inventory().GetQuantity(InventoryType); }
    void Describe(engine::Fields& f) override {
        GameComparisonPrerequisite::Describe(f);
        f("InventoryType", InventoryType)("Balance", Target);
    }
};

// How often the player has bought more moves in this level.
struct PlayOnTierPrerequisite : AccountNumberPrerequisiteBase {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.PlayOnTierPrerequisite";

    int NumberOf(account::GameAccount& account) const override {
        return account.CurrentMatchLevelStatsCounter().GetStat(account::CurrentMatchGameLevelStatsEnum::NumPlayOnsPurchased);
    }
    void Describe(engine::Fields& f) override {
        GameComparisonPrerequisite::Describe(f);
        f("PlayOnTier", Target);
    }
};

struct AccountTagPrerequisitePackage : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Services.Prerequisites.AccountTagPrerequisitePackage";
    enum class ComparisonEnum { Exists, DoesNotExist };
    std::string Value;
    ComparisonEnum Comparison{};

    bool IsMet(const PrerequisitePackage& parameters) const override {
        const auto account = AccountIn(parameters);
        return account && Comparison == (account->Tags().Contains(Value) ? ComparisonEnum::Exists : ComparisonEnum::DoesNotExist);
    }
    void Describe(engine::Fields& f) override { f("m_value", Value)("m_comparison", Comparison); }
};

struct ExperimentGroupPrerequisite : framework::IPrerequisite {
    static constexpr const char* k_typeName = "Quorvel.Game.Prerequisites.ExperimentGroupPrerequisite";
    std::string ExperimentName, GroupName;
    bool Invert = false;

    bool IsMet(const PrerequisitePackage& parameters) const override {
        const auto account = AccountIn(parameters);
        return account &&
               (experiments::GameAccountExperimentSave(*account).TryGetGroupForExperiment(ExperimentName) == GroupName) != Invert;
    }
    void Describe(engine::Fields& f) override { f("ExperimentName", ExperimentName)("GroupName", GroupName)("Invert", Invert); }
};

const engine::Registered<StatsComparisonPrerequisite> s_statsComparison;
const engine::Registered<ConsecutiveMatchesWonPrerequisite> s_consecutiveMatchesWon;
const engine::Registered<ConsecutiveMatchesLostPrerequisite> s_consecutiveMatchesLost;
const engine::Registered<InventoryBalancePrerequisite> s_inventoryBalance;
const engine::Registered<PlayOnTierPrerequisite> s_playOnTier;
const engine::Registered<AccountTagPrerequisitePackage> s_accountTag;
const engine::Registered<ExperimentGroupPrerequisite> s_experimentGroup;

}  // namespace

}  // namespace conditions
