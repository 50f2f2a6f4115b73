#include "engine/app/device_clock.h"
#include "journey.h"
#include "kit/foundation/records/data_store_manager.h"
#include "services/backend/game_manager_service.h"
#include "services/support/customer_support_service.h"
#include "services/support/rate_us_service.h"

namespace support::test {

using engine::Value;
using enum CustomerSupportService::ReportResult;

class SupportOnAPhone : public Journey {
protected:
    void SetUp() override {
        Start();
        ASSERT_TRUE(Game().WaitForLevel());
    }
    template <class T>
    T Await(engine::Task<T> task) {
        EXPECT_TRUE(Until([&] { return task.IsCompleted(); }));
        return task.Result();
    }
    CustomerSupportService& Support() { return Service<CustomerSupportService>(); }
    stand_ins::HelpDesk& Desk() { return Game().Device().helpDesk; }
    std::string DeskUser() { return Desk().user.Find("userId")->AsText(); }

    // Asks for a review. Returns which of the store's sheets comes up; empty for none.
    std::string AskForReview(bool force = false) {
        Service<RateUsService>().ShowInAppReviewPopup(force);
        Wait(0.2f);
        const std::string sheet = Sees("Store page") ? "page" : Sees("How many stars") ? "review" : "";
        // Closes the sheet again, so that the next call can't take this one for its own.
        if (!sheet.empty()) EXPECT_TRUE(Tap("Leave"));
        Wait(0.1f);
        return sheet;
    }
};

TEST_F(SupportOnAPhone, AReportIsHeldUnderAnIdentityOfItsOwnAndThenThePlayerIsBack) {
    // Read before the report, because the help desk goes by another user id while the report is
    // open.
    const std::string player = Service<backend::GameManagerService>().Id();
    // The resource stored with the report is the last part of the address, here abc.
    EXPECT_EQ(Await(Support().ReportPlayerNameAsync("https://api.invalid/players/abc", "Swindler", "********")), Success);
    EXPECT_TRUE(server.Db().First("SELECT * FROM reports WHERE resource = 'abc'"));
    EXPECT_TRUE(DeskUser().starts_with(player + "_report")) << DeskUser();
    EXPECT_EQ(*Desk().configuration.Find("customMetadata"),
              engine::ParseJson(R"({"Reported Player Id": "abc", "Reported Player Name": "Swindler",
                  "Reported Player Filtered Name": "********", "StoreVendor": "GooglePlay", "tags": ["username_abuse"]})"));
    // The text put into the player's mouth holds the filtered name, while the true one goes only
    // into the metadata.
    EXPECT_EQ(*Desk().configuration.Find("conversationPrefillText"), Value("Hello, I would like to report this player: ********"));

    ASSERT_TRUE(Tap("Leave"));
    EXPECT_TRUE(Until([&] { return DeskUser() == player; }));
}

TEST_F(SupportOnAPhone, AReportThatIsNotTakenSaysWhyAndOpensNothing) {
    AllowError(R"("status":)");
    // No description at all is missing data, and the report stops before it reaches the server. An
    // empty one is valid and is sent, which is why the loop over the server's refusals uses it.
    const auto reportClan = [&](std::optional<std::string> description) {
        return Await(Support().ReportClanNameOrDescriptionAsync("clan", "Name", "Name", description, ""));
    };
    EXPECT_EQ(reportClan(std::nullopt), ErrorMissingData);
    EXPECT_EQ(Await(Support().ReportClanChatMessageAsync("id", "clan", "", "text", "text", false)), ErrorMissingData);
    EXPECT_EQ(server.CountCalls("POST", "/moderation"), 0);
    for (const auto& [status, result] : {std::pair(409, ErrorAlreadyReported), {422, ErrorUnprocessableId}, {403, ErrorGeneric}}) {
        server.AddFault({.path = "/moderation", .status = status});
        EXPECT_EQ(reportClan(""), result) << status;
    }
    EXPECT_TRUE(Desk().configuration.IsNull());

    const std::int64_t now = clock.now.ToUnixSeconds();
    // An empty expiry never ends, one an hour ahead still holds, one an hour ago is over, and text
    // that is no time bans nobody.
    const std::pair<std::string, bool> bans[] = {
        {"", true}, {std::to_string(now + 3600), true}, {std::to_string(now - 3600), false}, {"tomorrow", false}};
    for (const auto& [expiry, isBanned] : bans) {
        server.SetSwitch("report-ban", Value::Object{{"expire-at", expiry}});
        // The report lacks its description on purpose: a ban must be noticed before the missing
        // data, and without a ban nothing is sent.
        EXPECT_EQ(reportClan(std::nullopt), isBanned ? ErrorReportBanActive : ErrorMissingData) << expiry;
    }
}

TEST_F(SupportOnAPhone, TheHelpDesksEventsComeInTheNextFrameAndOddOnesHarmNothing) {
    struct Heard : engine::Living {
        std::string all;
        void OnCount(int count) { all += std::to_string(count) + " "; }
        void OnText(const std::string& text) { all += text + " "; }
    } heard;
    ICustomerSupportProvider& provider = Support().Provider();
    // Lets waiting events go by before the listeners are added, so that they hear only those
    // raised below.
    provider.Update();
    provider.OnDidReceiveUnreadMessagesCount.Add(&heard, &Heard::OnCount);
    provider.OnUserRepliedToConversation.Add(&heard, &Heard::OnText);
    // Only text that is a number throughout is taken as a count: "3" gives 3, while the bare
    // number 3, "3x" and a missing count give 0.
    for (const char* data : {R"({"count": "3"})", R"({"count": 3})", R"({"count": "3x"})", "{}"})
        Desk().Raise("receivedUnreadMessageCount", engine::ParseJson(data));
    // Only the last is told, as it alone is of type text and has a body.
    for (const char* data : {R"({"type": "attachment", "body": "a"})", R"({"type": "text"})", R"({"type": "text", "body": "hello"})"})
        Desk().Raise("messageAdd", engine::ParseJson(data));
    EXPECT_EQ(heard.all, "");
    provider.Update();
    EXPECT_EQ(heard.all, "3 0 0 0 hello ");
}

TEST_F(SupportOnAPhone, TheStoreAsksThreeTimesAYearAndItsPageStandsInWhenItFails) {
    EXPECT_EQ(AskForReview(), "review");
    Game().Sleep(engine::TimeSpan::Days(100));
    Game().Device().storeRatings.failsReviews = true;
    EXPECT_EQ(AskForReview(), "page");

    // A new start keeps the count. Days 0, 100 and 100 make three, the failed review included, so
    // the next request shows nothing. At day 365 the first has dropped out of the year, which
    // leaves room for one more. A forced request ignores the limit.
    SetUp();
    EXPECT_EQ(AskForReview(), "review");
    EXPECT_EQ(AskForReview(), "");
    Game().Sleep(engine::TimeSpan::Days(265));
    EXPECT_EQ(AskForReview(), "review");
    EXPECT_EQ(AskForReview(), "");
    EXPECT_EQ(AskForReview(/*force*/ true), "review");
}

}  // namespace support::test
