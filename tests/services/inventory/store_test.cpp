/*
 * Tests three parts of the store: the stored list of deferred purchases, the connector in front of
 * a receipt verifier, and the reading of receipts. Each test builds what it needs, without a
 * common fixture. Deferred purchases are written and looked up by two separate repositories over
 * the same files, like two runs of the game. The receipts are nested texts, built level by level
 * so that their escaping is correct except where a case wants it wrong.
 */
#include <gtest/gtest.h>

#include "engine/base/waits.h"
#include "engine/data/value.h"
#include "fake_clock.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "services/inventory/store/deferred_purchases.h"
#include "services/inventory/store/receipt_verificator.h"
#include "services/inventory/store/receipts.h"
#include "temp_folder.h"

namespace inventory {
namespace {

TEST(DeferredPurchases, CountForADayAndOutlastTheRun) {
    const engine::DateTime noon = engine::DateTime::Utc(2026, 3, 14, 12);
    const TempFolder folder;
    const FakeClock clock;
    const ReceiptParser receipts;
    foundation::UnencryptedFileSystem files{folder.Path()};
    foundation::EncryptedFileSystem encrypted{files, "a pass phrase", clock};
    // The repository that adds the purchase is gone at the end of its statement, so the second one
    // can know of it only from the files. Finding a purchase removes it, and therefore the same
    // question gets a no the second time.
    const auto wasDeferred = [&](engine::DateTime paid) {
        const StoreProduct coins{.Definition = {"coins"}};
        DeferredPurchasesRepository(files, encrypted, receipts).AddOrUpdate(coins, noon);
        DeferredPurchasesRepository nextRun(files, encrypted, receipts);
        const bool isSo = nextRun.DetectAndRemoveDeferredPurchase(coins, {}, paid);
        EXPECT_FALSE(nextRun.DetectAndRemoveDeferredPurchase(coins, {}, paid)) << "once";
        return isSo;
    };
    // The limit is inclusive: exactly 24 hours after noon still counts, 25 hours don't.
    EXPECT_TRUE(wasDeferred(noon + engine::TimeSpan::Hours(24)));
    EXPECT_FALSE(wasDeferred(noon + engine::TimeSpan::Hours(25)));
}

TEST(VerifyPurchaseConnector, RefusesUntilItHasAVerifier) {
    // Answers before it returns, so the verdict is there without anybody waiting for the task.
    struct Yes : IiapReceiptVerificator {
        engine::Task<> VerifyPurchase(StoreProduct, OrderInfo, Verdict callback) override {
            callback(VerificationState::PASSED, 0);
            return engine::CompletedTask();
        }
    } yes;
    VerifyPurchaseConnector connector;
    std::vector<VerificationState> verdicts;
    // Without a verifier the connector still has to call back, with FAILED. If it stayed silent,
    // the list below would hold one verdict instead of two.
    const auto ask = [&] { connector.VerifyPurchase({}, {}, [&](VerificationState state, int) { verdicts.push_back(state); }); };
    ask();
    connector.ConnectTo(yes);
    ask();
    EXPECT_EQ(verdicts, (std::vector{VerificationState::FAILED, VerificationState::PASSED}));
}

// A receipt holds JSON objects within texts, and those within texts again, beside whatever the store says of the product.
TEST(Receipts, AreReadWhateverStandsBesideTheOrder) {
    const auto text = [](engine::Value::Object members) { return engine::WriteJson(std::move(members)); };
    // Quotes, braces and a backslash in the title upset a reader that looks for the ends of the
    // inner objects by counting braces or that removes backslashes blindly. The order beside the
    // title has to come out whole in each case.
    for (const char* title : {"Lucky pack", R"(The "Lucky" pack)", "Lucky {pack}", "{", R"(C:\new\)"}) {
        SCOPED_TRACE(title);
        const std::string details = text({{"productId", "p"}, {"title", title}}),
                          order = text({{"purchaseToken", "t"}, {"productId", "p"}});
        const auto google = ReceiptGoogle::Read(text({{"Payload", text({{"skuDetails", details}, {"json", order}})}}));
        // An empty receipt stands in for a failed read, so that a title that can't be read shows
        // up as a wrong token and the loop goes on with the others.
        EXPECT_EQ(google.value_or(ReceiptGoogle{}).Payload.json.purchaseToken, "t");
        const std::string product = text({{"sku", "p"}, {"title", title}}), receipt = text({{"receiptId", "r"}});
        const auto amazon = ReceiptAmazon::Read(text({{"Payload", text({{"productJson", product}, {"receiptJson", receipt}})}}));
        EXPECT_EQ(amazon.value_or(ReceiptAmazon{}).Payload.receiptJson.receiptId, "r");
    }
    // Here the inner quotes aren't escaped, so the whole isn't valid JSON, but the token is read
    // all the same.
    const char* const careless = R"({"Payload": "{"json": "{"purchaseToken": "t"}"}"})";
    EXPECT_EQ(ReceiptGoogle::Read(careless).value().Payload.json.purchaseToken, "t");
    // The last of these is valid on the outside and broken within. Such input yields no receipt
    // and doesn't throw.
    for (const char* other : {"", "null", "no receipt", R"({"Payload": "{"})"}) EXPECT_FALSE(ReceiptGoogle::Read(other)) << other;
}

}  // namespace
}  // namespace inventory
