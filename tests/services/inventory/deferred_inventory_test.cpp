#include "services/inventory/deferred_inventory.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

#include "services/inventory/account_inventory.h"

namespace inventory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

enum class Good { Dice, Coins };
enum class Why { Won };

class HeldBack : public testing::Test, public engine::Living {
protected:
    HeldBack() {
        real.SetQuantity(Good::Dice, 10, {});
        real.SetQuantity(Good::Coins, 200, {});
        shown.AddDelegate({this, &HeldBack::OnShown});
    }

    auto Hold(const char* name, Good good, int amount, bool merge = true) {
        return shown.TryCreateDeferredTransaction(name, good, amount, {}, true, merge);
    }
    void OnShown(Good good, std::int64_t quantity, std::int64_t delta, const TransactionInfo<Why>&) {
        heard.push_back(fmt::format("{} {} {:+}", engine::EnumName(good), quantity, delta));
    }

    foundation::BaseData account;
    AccountInventory<Good, Why> real{account};
    DeferredInventory<Good, Why> shown{real};
    std::vector<std::string> heard;
};

TEST_F(HeldBack, AGainIsCreditedAtOnceAndShownTypeByType) {
    const auto dice = Hold("Won", Good::Dice, 5);
    Hold("Won", Good::Coins, 30);
    EXPECT_EQ(Hold("Won", Good::Dice, 4), dice);
    Hold("Won", Good::Dice, 1, false);
    EXPECT_EQ(account.Ints().GetValueOrDefault("Inv_Dice"), 20);
    EXPECT_THAT(heard, IsEmpty());

    dice->Deduct(2);
    shown.DeductAndRemoveAllDeferredTransactionsWithName("Won");
    EXPECT_THAT(heard, ElementsAre("Dice 12 +2", "Dice 19 +7", "Dice 20 +1", "Coins 230 +30"));
    EXPECT_FALSE(shown.HasDeferredTransaction(*dice));
}

TEST_F(HeldBack, ALossIsShownLaterAndOtherChangesAtOnce) {
    const auto tax = Hold("Tax", Good::Coins, -50);
    EXPECT_FALSE(real.TrySpendQuantity(Good::Coins, 151, {}));
    EXPECT_TRUE(real.TrySpendQuantity(Good::Coins, 3, {}));
    tax->Deduct(20);
    shown.RemoveAllDeferredTransactionsWithName("Tax");
    EXPECT_EQ(tax->Value(), -30);
    EXPECT_TRUE(tax->Deduct(100));
    EXPECT_THAT(heard, ElementsAre("Coins 197 -3", "Coins 177 -20", "Coins 147 -30"));
}

}  // namespace
}  // namespace inventory
