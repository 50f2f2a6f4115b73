#include "engine/base/enum_names.h"
#include "services/inventory/clients/gm_gift_service.h"
#include "services/inventory/clients/gm_giveaway_service.h"
#include "services/inventory/clients/gm_iap_service.h"
#include "services/inventory/clients/gm_promo_code_service.h"
#include "services/inventory/online_devices.h"
#include "stand_ins/server/hosts.h"

namespace inventory {
namespace {

using engine::EnumName;

// Tests of the backend's small clients. The outcome of each request is put into a few words.
class SmallClients : public OnlineDevices {
protected:
    // A positive status is an HTTP answer and stands alone, as in "204". With zero or less there
    // was no such answer, so the message is added to tell the reasons apart, as in the "0 Client
    // is offline" row.
    static std::string Outcome(const backend::BaseResponse& response) {
        return std::to_string(response.StatusCode) + (response.StatusCode > 0 ? "" : " " + response.ErrorMessage);
    }

    std::string Uuid(const char* product, const char* store) {
        return Await(a.Gm().IapService().GetProductUuid(product, store)).value_or("none");
    }
    std::string Verify(ReceiptVerificationModel receipt) { return Outcome(Await(a.Gm().IapService().Verify(std::move(receipt)))); }

    // Sends to b and to a player who doesn't exist, so that one answer covers both lists. The
    // gift's id is kept for the Collect rows; a failed request returns earlier and leaves the
    // former id in place.
    std::string Send() {
        const auto sent =
            Await(a.Gm().GiftService().CreateGiftAssignments("android", {b.Gm().Id(), "nobody"}, engine::ParseJson(R"({"Dice":2})")));
        if (sent.WasError) return Outcome(sent);
        gift = sent.gifts.at(0).id;
        return fmt::format("to b: {}, not found: {}", sent.gifts.at(0).playerId == b.Gm().Id(), engine::Join(sent.notFound, " "));
    }
    // The ids differ from run to run, so the text only says whether the sender is a. It stays
    // empty when no gift is waiting.
    std::string Gifts(Device& device) {
        std::string text;
        for (const auto& one : Await(device.Gm().GiftService().GetGiftAssignments()).assigned) {
            text += fmt::format("{} from a: {}", engine::WriteJson(one.gift_data), one.sender.profile.player_id == a.Gm().Id());
        }
        return text;
    }
    // Collecting a gift means deleting its assignment, so a second device or a wrong id gets a 404
    // and the gift remains for b.
    std::string Collect(Device& device, const std::string& id) {
        return Outcome(Await(device.Gm().GiftService().DeleteGiftAssignment(id)));
    }

    std::string Register(Device& device, const char* mail) {
        return EnumName(Await(device.Gm().GiveawayService().Register({"Anna", mail, true}, giveaway + "/registrations")));
    }
    std::string Tickets(int count) { return EnumName(Await(a.Gm().GiveawayService().SetTickets({count}, giveaway + "/tickets"))); }
    std::string Registration() {
        const GiveawayState state = Await(a.Gm().GiveawayService().GetRegistrationState(giveaway + "/registrations"));
        return fmt::format("{} {}", EnumName(state.Status), state.Tickets);
    }

    std::string Claim(Device& device, const char* code) { return EnumName(Await(device.Gm().PromoCodeService().Claim(code))); }
    // The payload is written only if the answer has a timing. A code that has ended, like BYGONE,
    // therefore still shows its payload but not "for ever", while an invalid one shows the status
    // alone.
    std::string Details(Device& device, const char* code) {
        const PromoCodeData data = Await(device.Gm().PromoCodeService().GetDetails(code));
        return EnumName(data.Status) +
               (data.Timing ? " " + engine::WriteJson(data.Payload) + (data.Timing->IsUnending() ? " for ever" : "") : "");
    }

    const std::string giveaway = stand_ins::hosts::k_api + std::string("/giveaways/spring");
    std::string gift;
};

// Several rows pass ids and codes with "?", "#" or "/../" in them. They have to reach the server
// as one piece of the path: if gift + "?x" were put into the address as it is, the query would be
// cut off and the gift collected, and "WELCOME#" would count as WELCOME.
TEST_F(SmallClients, RequestsAndAnswers) {
    a.Start();
    b.Start();
    // The first item has links for the google, apple and amazon purchases below. The second lacks
    // the one for amazon, which is why that receipt ends in an error that names the missing link.
    const std::string item = "5f0c6a52-1d3b-4c8e-9a47-0b6e2d91c301", googleOnly = "5f0c6a52-1d3b-4c8e-9a47-0b6e2d91c302";
    const std::string invalid = "-1 Verification Error. The passed ReceiptVerificationModel is invalid: ";
    struct Row {
        // The request is a function so that it runs in its turn. It reads the gift's id at that
        // moment, not when the table is built, when there is none yet.
        std::function<std::string()> request;
        std::string answer;
        // With 0 the server answers by itself. A forced 200 has no usable content, and the clients
        // then report "None" or "Undefined" rather than success. A forced answer also leaves the
        // server's state alone: the registration after it succeeds as the first one, and the 4
        // tickets refused with 502 leave the count at 3.
        int forcedStatus = 0;
    };
    // The rows depend on their order: each finds what those before it have left.
    const Row rows[] = {
        {[&] { return Uuid("com.quorvel.game.coins2", "google"); }, googleOnly},
        {[&] { return Uuid("com.quorvel.game.coins2", "apple"); }, "none"},
        {[&] { return Uuid("com.quorvel.game.coins2", "google"); }, "none", 500},
        {[&] { return Verify({.storeId = "google", .storeItemUuid = item, .purchaseToken = "t"}); }, "204"},
        {[&] { return Verify({.storeId = "google", .storeItemUuid = item, .purchaseToken = "t"}); }, "409"},
        {[&] { return Verify({.storeId = "apple", .storeItemUuid = item, .transactionId = "t", .receipt = "r"}); }, "204"},
        {[&] { return Verify({.storeId = "amazon", .storeItemUuid = item, .receiptId = "r", .userId = "u"}); }, "204"},
        {[&] { return Verify({.storeId = "google", .storeItemUuid = item, .transactionId = "t"}); }, invalid + "purchaseToken is missing"},
        {[&] { return Verify({.storeId = "kiosk", .storeItemUuid = item}); }, invalid + "unknown storeId kiosk"},
        {[&] { return Verify({.storeId = "amazon", .storeItemUuid = googleOnly, .receiptId = "r", .userId = "u"}); },
         "-1 Verification Error. \"amazon-purchases\" link not found for player."},
        {[&] {
             const std::string elsewhere = "https://elsewhere.invalid/store-items/" + item + "/purchases/google?x=1";
             return Outcome(Await(a.Gm().IapService().PutIapVerification({.storeId = "google", .purchaseToken = "u"}, elsewhere)));
         },
         "204"},
        {[&] { return Outcome(Await(a.Gm().IapService().GetStoreItem("../store-items/" + item))); }, "404"},

        {[&] { return Send(); }, "to b: true, not found: nobody"},
        {[&] { return Gifts(b); }, R"({"Dice":2} from a: true)"},
        {[&] { return Gifts(a); }, ""},
        {[&] { return Collect(a, gift); }, "404"},
        {[&] { return Collect(b, gift + "?x"); }, "404"},
        {[&] { return Collect(b, gift); }, "204"},
        {[&] { return Gifts(b); }, ""},

        {[&] { return Registration(); }, "NotRegistered 0"},
        {[&] { return Tickets(3); }, "NotRegistered"},
        {[&] { return Register(a, "anna"); }, "InvalidEmail"},
        {[&] { return Register(a, "anna@example.test"); }, "None", 200},
        {[&] { return Register(a, "anna@example.test"); }, "Success"},
        {[&] { return Register(a, "anna2@example.test"); }, "AlreadyRegistered"},
        {[&] { return Register(b, "anna@example.test"); }, "EmailAlreadyRegistered"},
        {[&] { return Tickets(3); }, "Success"},
        {[&] { return Tickets(4); }, "None", 502},
        {[&] { return Registration(); }, "Registered 3"},

        {[&] { return Details(a, "WELCOME"); }, R"(Claimable {"Money":500} for ever)"},
        {[&] { return Details(a, "WELCOME"); }, "Undefined", 422},
        {[&] { return Claim(a, "WELCOME"); }, "Undefined", 200},
        {[&] { return Claim(a, "WELCOME"); }, "Claimed"},
        {[&] { return Claim(a, "WELCOME"); }, "UnclaimableAlreadyClaimed"},
        {[&] { return Claim(a, "FIRST-COME"); }, "Claimed"},
        {[&] { return Details(b, "FIRST-COME"); }, R"(UnclaimableNoRemainingUses {"Dice":20} for ever)"},
        {[&] { return Details(a, "BYGONE"); }, R"(UnclaimableExpired {"Lives":5})"},
        {[&] { return Claim(b, "x/../WELCOME"); }, "InvalidPromoCode"},
        {[&] { return Details(b, "WELCOME#"); }, "InvalidPromoCode"},

        {[&] {
             // Nothing brings the device back online, so rows that need the server have to stand
             // before this one.
             a.network.SetOnline(false);
             return Claim(a, "WELCOME");
         },
         "ServerNotReachable"},
        {[&] { return Registration(); }, "ServerNotReachable 0"},
        {[&] { return Send(); }, "0 Client is offline, impossible to perform the request!"},
    };
    // The row's number is added to a failed expectation because the rows have no names.
    for (int number = 0; const Row& row : rows) {
        // The fault is for any path and lasts until ClearFaults below, so a request that is tried
        // again during the row gets the same answer.
        if (row.forcedStatus != 0) server.AddFault({.path = "/", .times = -1, .status = row.forcedStatus});
        EXPECT_EQ(row.request(), row.answer) << "row " << number;
        ++number;
        server.ClearFaults();
    }
}

}  // namespace
}  // namespace inventory
