// Events whose parameters are more than their signals' fields.
#include "game/analytics/catalogue/event_catalogue.h"

#include <gmock/gmock.h>

#include "engine/data/value.h"
#include "game/analytics/catalogue/revenue_event_receipt_reader.h"
#include "log_lines.h"

namespace analytics::catalogue_test {

using foundation::StoreVendor;

std::string JsonOf(const Properties& properties) { return engine::WriteJson(ToJson(properties)); }

TEST(EventCatalogue, ParametersComeInTheirOrderAndSomeOnlyWhenThereIsSomethingToTell) {
    const std::pair<EventBase, const char*> k_cases[] = {
        {RateUsEvent({1, "World", "Like"}), R"(rate_us_popup {"isInitial":true,"context":"World","pressedContext":"Like"})"},
        {RateUsEvent({2, "World", "Close"}), R"(rate_us_popup {"isInitial":false,"context":"World","pressedContext":"Close"})"},
        {SignUpEvent({"Partner"}), R"(sign_up {"method":"partner"})"},
        {AdWatchedEvent({}), "ad_watched {}"},
        {SweepStakesRedemptionEvent({"Success", 5, {"Gift", "Cash"}, "Card", "brown"}),
         R"(redemption {"status":"Success","redemption_amount":5,"redeem_item_type":"Gift,Cash","redeem_item_name":"Card",)"
         R"("provider":"Prizeout","context":"brown"})"},
        {SweepStakesRedemptionEvent({.Status = "Error"}),
         R"(redemption {"status":"Error","redemption_amount":0,"redeem_item_type":null,"redeem_item_name":"",)"
         R"("provider":"Prizeout","context":""})"},
    };
    for (const auto& [event, expected] : k_cases) EXPECT_EQ(event.Name + " " + JsonOf(event.EventProperties), expected);
    EXPECT_FALSE(EventInteractionEvent({}).EventProperties.Contains("outcome"));
    EXPECT_TRUE(EventInteractionEvent({.Outcome = "Play"}).EventProperties.Contains("outcome"));
}

TEST(EventCatalogue, ACancelledSignInDoesNotGiveAwayItsCode) {
    const EventBase event = SocialSignInCancelledEvent({.DeepLinkURL = "game://auth?code=secret"});
    EXPECT_EQ(event.EventProperties.At("deep_link_url").ToText(), "game://auth");
}

TEST(EventCatalogue, OfAReceiptGoesWhatCanBeRead) {
    constexpr const char* k_signed = R"({"Payload": "{\"json\": \"order\", \"signature\": \"seal\"}"})";
    const struct {
        const char* receipt;
        StoreVendor vendor;
        const char* parameters;
        bool isLogged;
    } k_cases[] = {
        {k_signed, StoreVendor::GooglePlay, R"({"$receipt":"order","$receiptSig":"seal"})", false},
        {k_signed, StoreVendor::Amazon, "{}", false},
        {R"({"Payload": "sealed"})", StoreVendor::Apple, R"({"$receipt":"sealed"})", false},
        {R"({"Payload": "ThisIsFakeReceiptData"})", StoreVendor::GooglePlay, "{}", true},
        {"{", StoreVendor::GooglePlay, "{}", true},
        {"", StoreVendor::Apple, "{}", true},
    };
    for (const auto& [receipt, vendor, parameters, isLogged] : k_cases) {
        LogLines log;
        EXPECT_EQ(JsonOf(RevenueEventReceiptReader::ReadEventProperties(receipt, vendor)), parameters) << receipt;
        EXPECT_EQ(!log.errors.empty(), isLogged) << receipt;
    }
}

}  // namespace analytics::catalogue_test
