// What the backend sends and takes, letter by letter. The stand-in server can't show a name that both sides have wrong.
#include <gtest/gtest.h>

#include "kit/foundation/json.h"
#include "services/backend/core/data_store.h"
#include "services/backend/leaderboards/clan_leaderboard_responses.h"
#include "services/backend/leaderboards/leaderboard_responses.h"
#include "services/backend/player_data/consent_models.h"
#include "services/backend/player_data/player_state.h"
#include "services/dlc/content_engine/content_responses.h"
#include "services/dlc/manifests/manifest_responses.h"
#include "services/events/content/component_models.h"
#include "services/inventory/clients/gm_gift_service.h"
#include "services/inventory/inventory_models.h"
#include "services/multiplayer/gm_matchmaking_service.h"
#include "services/multiplayer/gm_shared_state_service.h"
#include "services/promo_play/partner/wire_records.h"

namespace {

using foundation::Json;

// A plain function pointer hides the model's type, so documents of different models fit in one
// table.
struct Document {
    std::string (*readAndWrite)(const std::string& text);
    const char* text;
};

// Reading fills the model and writing starts from the model alone. A member whose name in the text
// differs from the model's name is lost on the way in, and the text that comes out then differs
// from the one that went in.
template <class Model>
std::string ReadAndWrite(const std::string& text) {
    return Json::Serialize(Json::Deserialize<Model>(text));
}

// Each text must be exactly what the writer produces, with the members in the model's order and no
// blanks between them, because the tests compare whole strings. A new entry must also be an object
// with at least one member, since the first test puts another member and a comma in front of its
// content.
const Document k_documents[] = {
    {ReadAndWrite<backend::SessionModel>,
     R"({"session-token":"t","session-secret":"s","session-id":"i","session-expires":"2026-12-28T06:00:00Z"})"},
    {ReadAndWrite<backend::PlayerModel>, R"({"player-id":"p","game-code":"kq"})"},
    {ReadAndWrite<backend::ConsentsListModel>,
     R"({"required-consents":[{"timestamp":"1700000000","consent-version":"2","links":[{"rel":"text","href":"u"}],"service":"analytics","consent-given":"true"}]})"},
    {ReadAndWrite<backend::PlayerStateGetModel>, R"({"data":{"internalData":{"a":"b"}},"last_modified":"2026-12-28T06:00:00Z"})"},
    {ReadAndWrite<inventory::InventoryDefinitionModel>,
     R"({"items":[{"initial":5,"item-id":"Lives","min-value":0,"max-value":5,"name":"n","purchase-protection":true,"component-view":{"a":1},"accumulation":{"rate":1800}}]})"},
    {ReadAndWrite<inventory::InventoryModel>,
     R"({"version":3,"items":[{"item-id":"Lives","quantity":5,"accumulation-timer-start":1700000000},{"item-id":"Money","quantity":1}]})"},
    {ReadAndWrite<inventory::InventoryVersionModel>, R"({"version":3})"},
    {ReadAndWrite<inventory::GiftAssignmentsListResponse>,
     R"({"assigned":[{"id":"g","collected":false,"sender":{"id":"s","profile":{"player_id":"p","clan_id":"c","clan_name":"n","data":{"a":1}}},"gift_data":{"b":2},"links":[{"rel":"self","href":"u"}]}]})"},
    {ReadAndWrite<inventory::GiftAssignmentsCreatedResponse>,
     R"({"not-found":["q"],"gifts":[{"id":"g","player-id":"p","collected":false,"links":{"self":"u"}}]})"},
    {ReadAndWrite<backend::PlayerScoresRequestModel>, R"({"scores":[{"type":"stars","value":3}],"clan":null})"},
    {ReadAndWrite<backend::LeaderboardMetadataModel>,
     R"({"end_at":"","links":[{"href":"u","rel":"self"}],"refresh_rate":"r","score_type":"stars","start_at":"2026-12-28T06:00:00Z"})"},
    {ReadAndWrite<backend::LeaderboardRanksModel>,
     R"({"scores":[{"bucket":"b","currentPlayer":true,"delta":-1,"newEntry":false,"player":"p","playerProfile":{"a":1},"publicScores":[{"type":"stars","value":3}],"rank":1,"rankedScore":3}],"links":[{"href":"u","rel":"next"}]})"},
    {ReadAndWrite<backend::FlushingLeaderboardModel>,
     R"({"leaderboard-flush-time":"2026-12-28T06:00:00Z","score_type":"stars","ordering":["stars"],"links":[{"href":"u","rel":"leaderboard"}],"player-rank":{"current_player":true,"player":"p","player-profile":{"a":1},"public_scores":[{"type":"stars","value":3}],"rank":1,"rank_delta":2,"ranked_score":3,"new_entry":true}})"},
    {ReadAndWrite<backend::ClanRanksModel>,
     R"({"links":[{"rel":"next","href":"u"}],"ordering":["stars"],"scoreType":"stars","scores":[{"bucket":"b","clan":"c","image":"i","name":"n","rank":1,"rankDelta":2,"newEntry":true,"score":3,"flagged":false}]})"},
    {ReadAndWrite<backend::ClansFlushingLeaderboardModel>,
     R"({"leaderboard-flush-time":"t","leaderboard-id":"l","links":[{"rel":"ranks","href":"u"}],"ordering":["stars"],"clan-rank":{"bucket":"b","clan":"c","image":"i","name":"n","rank":1,"rankDelta":2,"newEntry":true,"score":3,"flagged":false}})"},
    {ReadAndWrite<multiplayer::SharedStateResponse>,
     R"({"data":{"attributes":{"externalId":null,"sharedStateData":{"a":1}},"id":"s","meta":{"createdAt":"2026-12-28T06:00:00Z","updatedAt":"2026-12-28T06:00:01Z"},"relationships":{"playerLinks":[{"data":{"type":"t","id":"l","meta":{"playerId":"p","playerExternalID":null,"createdAt":"2026-12-28T06:00:00Z","updatedAt":"2026-12-28T06:00:01Z"}}}]}}})"},
    {ReadAndWrite<multiplayer::SharedStateCreateRequestModel>,
     R"({"channel":"c","externalId":null,"sharedStateData":{"a":1},"playerLinkExternalIds":null,"linkedPlayers":["p"]})"},
    {ReadAndWrite<multiplayer::MatchmakingOpponentUpdateRequestModel>,
     R"({"data":{"operations":[{"op":"increment","field":"intParam07","value":1}]}})"},
    {ReadAndWrite<dlc::ContentEngineResponse>,
     R"({"live-ops":{"game-events":[{"end-at":"e","start-at":"s","links":[{"rel":"content","href":"u"}],"content-analytics-id":"c"}],"ota":[{"end-at":"e","start-at":"s","links":[]}],"announcements":[],"shops":{}}})"},
    {ReadAndWrite<dlc::EventContentResponse>,
     R"({"content":{"component-views":[{"a":1}],"components":{"goals":[{"b":2}]}},"assets":[{"href":"u","type":"zip","rel":"art"}],"locale-text":[{"text":"Race","rel":"title"}],"content-analytics-id":{"experimentId":"e","packageId":"p","segmentId":"s","experimentLabel":"","iteration":4,"eventName":"n","packageInstanceUuid":"i"},"links":[],"custom-payload":{"c":3}})"},
    {ReadAndWrite<promo_play::PromotionalPlayInfo>, R"({"eventId":"e","eventName":"n","startTime":"2026-12-28T06:00:00Z","endTime":"2026-12-29T06:00:00Z","tokenLiveEndTime":"2026-12-30T06:00:00Z","redeemRewardEndTime":"2026-12-31T06:00:00Z","preEventVisibilityDuration":"PT24H","promotionalBundles":[{"bundleId":"b","grants":[{"amount":100,"type":"t"}]}],"prizePool":{"amount":5,"currencyCode":"USD"},"requiredDocuments":[{"documentId":"d","documentTitle":"t","documentType":"PRIVACY_POLICY","documentUrl":"u","documentVersion":"1","summaryUrl":"s"}],"collectionsConfigurations":[{"categoryItemsIds":["i"],"name":"c","reward":{"id":"r","amount":5,"currencyCode":"USD","rewardTypes":["CASH"]}}]})"},
    {ReadAndWrite<promo_play::PromotionalPlayState>,
     R"({"balanceAmount":300,"balanceTokenType":"t","eventDetails":{"gameInstanceId":"g","eventId":"e","eventName":"n","startTime":"2026-12-28T06:00:00Z","endTime":"2026-12-29T06:00:00Z","preEventStartTime":"2026-12-27T06:00:00Z","preEventVisibilityDuration":"PT24H","entryFeeAmount":100,"entryFeeTokenType":"t"},"collections":[{"name":"c","categoryItems":[{"categoryItemId":"i","categoryItemType":"k","amount":2}],"reward":{"id":"r","amount":5,"currencyCode":"USD","rewardTypes":[]},"isRedeemable":false}],"game":{"url":"u","token":"t"},"notifications":[]})"},
    {ReadAndWrite<promo_play::ZendryAmoeState>,
     R"({"eventId":"e","tokenType":"t","grants":100,"grantedTotal":200,"limit":500,"tumblingWindow":{"startedAt":"2026-12-28T06:00:00Z","endsAt":"2026-12-29T06:00:00Z"}})"},
    {ReadAndWrite<promo_play::GameStatePlay>,
     R"({"gameResponse":{"scratched":[{"item":{"id":"i","type":"k","amount":1},"position":16}],"possibleWins":[{"id":"i","type":"k","amount":1}],"wonItem":null,"isError":false,"message":""},"balance":200,"roundId":"r","playIndex":1,"lastPlayIndex":2,"roundCompleted":true})"},
    {ReadAndWrite<dlc::GameDLCManifestResponse>,
     R"({"versioned-manifest":{"updated-at":"2026-12-28T06:00:00Z","game-code":"kq","uuid":"v","version-name":"1.0","dlc-list":[{"device-type":["any"],"language":["zh_Hans"],"content-scale":["x2"],"file-name":"a.zip","game-code":"kq","link":"u","md5":"m","size":5000000000,"uuid":"f","processed":true}],"all-files-processed":true}})"},
};

// Members that a later backend may add are ignored.
TEST(BackendDocuments, AreReadAndWrittenUnderTheirOwnNames) {
    for (const auto& [readAndWrite, text] : k_documents) {
        // Compares every letter, so a changed order, a renamed member or an optional member that
        // is suddenly written fails here as well as a lost value.
        EXPECT_EQ(readAndWrite(text), text);
        // "text + 1" skips the opening brace: {"version":3} becomes
        // {"new-in-this-version":[{"a":null}],"version":3} and has to come out as {"version":3}.
        // The unknown member stands first and holds a list, an object and a null, so the reader
        // must step over a whole nested value before it gets to a name it knows.
        EXPECT_EQ(readAndWrite(R"({"new-in-this-version":[{"a":null}],)" + std::string(text + 1)), text);
    }
}

// An entry of the wrong kind in a list is dropped by itself; its neighbours and the rest of the
// document stay. One bad entry thus can't cost the player his whole inventory or a whole
// leaderboard.
TEST(BackendDocuments, LoseOnlyTheEntryThatCannotBeRead) {
    // The starts are as long as they must be to pick the right documents. The definitions also
    // have "items", but their first entry begins with "initial", so the first text picks the
    // inventory alone. The scores that begin with "bucket" are found in two documents, the ranks
    // of players and those of clans, but not in the request that sends a player's scores.
    for (const std::string list : {R"("items":[{"item-id":"Lives","quantity")", R"("scores":[{"bucket")", R"("assigned":[)",
                                   R"("promotionalBundles":[)", R"("collectionsConfigurations":[)"}) {
        int found = 0;
        for (const auto& [readAndWrite, text] : k_documents) {
            std::string damaged = text;
            const std::size_t at = damaged.find(list);
            // Most documents don't have the list in question and take no part in this round.
            if (at == damaged.npos) continue;
            // The number goes right behind the bracket, in front of the good entries:
            // "items":[7,{"item-id":"Lives",... A reader that stops at the first bad entry would
            // therefore lose the good ones and be noticed.
            damaged.insert(damaged.find('[', at) + 1, "7,");
            // Compared with the undamaged text: the number must leave no trace, neither as an
            // empty entry nor as a null.
            EXPECT_EQ(readAndWrite(damaged), text);
            ++found;
        }
        // Without this count, a list that is renamed in the table would match no document, and its
        // round would pass without having checked anything.
        EXPECT_GT(found, 0) << list;
    }
}

// What is read may differ in form from what is written, but it is written in one form. Numbers and
// true become texts where the model holds texts, digits in quotes become numbers where it holds
// numbers, and "credit-type" is taken as another name of "creditType".
TEST(BackendDocuments, MayWriteTheSameInAnotherForm) {
    // Unlike in the table above, input and output differ here, so each case states both.
    const struct {
        std::string (*readAndWrite)(const std::string& text);
        const char *text, *understood;
    } cases[] = {
        {ReadAndWrite<backend::ConsentListItem>, R"({"timestamp": 1700000000, "consent-given": true})",
         R"({"timestamp":"1700000000","consent-version":"","links":[],"service":"","consent-given":"true"})"},
        {ReadAndWrite<inventory::InventoryModel>, R"({"version": "3", "items": [{"item-id": "Lives", "quantity": "5"}]})",
         R"({"version":3,"items":[{"item-id":"Lives","quantity":5}]})"},
        {ReadAndWrite<events::CreditsModel>, R"({"currency": "Money", "credit-type": "Money", "quantity": 50})",
         R"({"currency":"Money","creditType":"Money","quantity":50,"fallbackItems":[]})"},
        {ReadAndWrite<events::CreditsModel>, R"({"currency": "Money", "creditType": "Money", "credit-type": null, "quantity": 50})",
         R"({"currency":"Money","creditType":"Money","quantity":50,"fallbackItems":[]})"},
    };
    // Members that are missing from the input show the model's defaults: the consent gets an empty
    // version and an empty list of links, while the inventory item's missing timer isn't written
    // at all. In the last case the null under the second name comes after "Money" and must not
    // wipe it out.
    for (const auto& [readAndWrite, text, understood] : cases) EXPECT_EQ(readAndWrite(text), understood);
    // "3" in quotes is read as 3, but a word, an empty text, a fraction and a list are no version.
    // They make the whole document fail with a DataError, unlike a bad entry in a list. In
    // particular "3.5" is not cut down to 3.
    for (const char* version : {R"("three")", R"("")", R"("3.5")", "[3]"}) {
        EXPECT_THROW(Json::Deserialize<inventory::InventoryModel>(std::string(R"({"version": )") + version + "}"), engine::DataError)
            << version;
    }
}

// An item's payload may stand in two places, and either of them may be empty.
TEST(BackendDocuments, AnItemOverTheAirHasItsPayloadInEitherPlace) {
    // The labels hold a null text and a number for the iteration, so each item below is also read
    // with both of these.
    const std::string labels =
        R"("content-analytics-id": {"experimentId": "e", "packageId": "p", "segmentId": "s", "experimentLabel": null, "iteration": 2, "otaName": "o"})";
    // The JSON item wraps its content in "payload", next to a "type" of its own that has nothing
    // to do with the item's type. The zip item is a flat description of a file.
    const std::string json = R"({"payload": {"a": 1}, "type": "t"})", zip = R"({"link": "u", "md5": "m", "name": "n", "size": 9})";
    // The places are "data" alone, "data" followed by nulls in both named places, a null "data"
    // followed by "json-data", and "json-data" alone. A null may come before or after the real
    // payload, so it must neither count as the payload nor clear one that was already read.
    for (const std::string& places : {R"("data": )" + json, R"("data": )" + json + R"(, "json-data": null, "zip-data": null)",
                                      R"("data": null, "json-data": )" + json, R"("json-data": )" + json}) {
        // The same "data" has to end up in jsonData here and in zipData in the second loop; the
        // item's type stands before it in both.
        const auto item = Json::Deserialize<dlc::OTAContentResponse>("{" + labels + R"(, "type": "json", )" + places + "}");
        EXPECT_EQ(engine::WriteJson(item.jsonData.payload), R"({"a":1})") << places;
        // The number 2 is held as the text "2".
        EXPECT_EQ(item.contentAnalyticsId.iteration, "2");
    }
    // Here the nulls in the named places come before "data", the other way round than in the JSON
    // cases, so both orders are covered.
    for (const std::string& places :
         {R"("data": )" + zip, R"("json-data": null, "zip-data": null, "data": )" + zip, R"("zip-data": )" + zip}) {
        const auto item = Json::Deserialize<dlc::OTAContentResponse>("{" + labels + R"(, "type": "zip", )" + places + "}");
        // The link is enough to tell that the description was taken from the right place, as it
        // would be empty or different otherwise.
        EXPECT_EQ(item.zipData.link, "u") << places;
    }
}

}  // namespace
