#include "app/qa/content/numbers.h"

#include <limits>
#include <optional>

#include "rules/board/board_info.h"

namespace qa {

namespace {

constexpr double k_endless = std::numeric_limits<double>::infinity();

struct Bounds {
    double lowest = 0, highest = k_endless;
};

// The bounds of a member hold for all numbers in it, too: in a list, or under names that are free to choose.
struct Bounded {
    Bounds bounds;
    std::vector<std::string_view> members;
};

std::optional<Bounds> BoundsOf(std::string_view member) {
    static const std::vector<Bounded> k_bounded = {
        // Places in an order, steps that may lead back, and seeds
        {{-k_endless, k_endless},
         {"MedallionPriority", "MoveAmount", "OrderInCuratedShop", "OrderInFullShop", "Priority", "QueuePriority", "RandomSeed",
          "SalesPopupPriority"}},
        // Gifts and prices, of which fewer would turn round, so that whoever buys gets coins; and what doesn't happen at all with 0
        {{1},
         {"Amount",
          "BenchmarkFrameRate",
          "Board",
          "Cost",
          "Count",
          "DownloadSlotsCount",
          "DrawCount",
          "Duration",
          "GiveItemAmount",
          "GroupSize",
          "Height",
          "HousesRequiredForHotel",
          "InstallSlotsCount",
          "Level",
          "MaxDownloadAttempts",
          "MaxNumberConcurrentEffects",
          "MaxNumberOfPicks",
          "MaximumFrameRateTracked",
          "MultiplierTiers",
          "NumMoves",
          "PurchaseLimit",
          "RaceDurationRel",
          "RacesPerDayRel",
          "TakeItemAmount",
          "TargetFrameRate",
          "TokensPerTileAttachmentRel",
          "UniqueTokenCount",
          "Width",
          "days",
          "every-days",
          "quantity",
          "rateUsCooldownAccepted",
          "rateUsCooldownDeclined"}},
        // Percentages
        {{0, 100}, {"DiscountPercentage", "NegativeSuccessPercentageChance", "NewCardChance", "PickEscapeChances", "SamplingRates"}},
        // Tiles
        {{0, board::BoardUtils::k_tileCount - 1}, {"DestinationTileId", "GroupsOfTileIndices"}},
        // Two dice
        {{2, 12}, {"DiceRollSequence"}}};
    for (const auto& [bounds, members] : k_bounded) {
        if (std::ranges::count(members, member) > 0) return bounds;
    }
    return std::nullopt;
}

void Check(const Value& data, const Bounds& bounds, const std::string& place, Problems& problems) {
    if (data.IsNumber() && (data.AsNumber() < bounds.lowest || data.AsNumber() > bounds.highest)) {
        problems.push_back(bounds.highest == k_endless ? fmt::format("{}: expected {} or more", place, bounds.lowest)
                                                       : fmt::format("{}: expected {} to {}", place, bounds.lowest, bounds.highest));
    }
    if (data.IsArray()) {
        for (std::size_t i = 0; i < data.AsArray().size(); ++i) Check(data.AsArray()[i], bounds, fmt::format("{}[{}]", place, i), problems);
    }
    if (!data.IsObject()) return;
    for (const auto& [name, member] : data.AsObject())
        Check(member, BoundsOf(name).value_or(bounds), place.empty() ? name : place + "." + name, problems);
}

}  // namespace

void CheckNumbers(const Value& data, Problems& problems) { Check(data, {}, "", problems); }

}  // namespace qa
