#include <gmock/gmock.h>

#include "backend_test.h"
#include "engine/data/fields.h"
#include "services/multiplayer/matchmaking_service.h"
#include "services/multiplayer/shared_state_service.h"

namespace {

struct SharedNote {
    int number = 0;

    void Describe(engine::Fields& f) { f("number", number); }
};

class Multiplayer : public BackendTest {
protected:
    static constexpr const char* k_states = "/multiplayer/shared-states/states";

    void SetUp() override { Connect(phone); }

    // The phone's own player is linked to the note, which is what later lets him update or delete
    // it.
    std::string Leave(int number) { return Await(states.TryCreate(channel, {phone->Id()}, SharedNote{number})).Id; }
    // The numbers of all notes in the channel; none when the request has failed.
    std::optional<std::vector<int>> Read(bool force = false, bool deleted = false) {
        const auto result = Await(states.TryGetList<SharedNote>(channel, force, deleted));
        std::vector<int> numbers;
        for (const auto& entry : result.SharedStateListEntries) numbers.push_back(entry->SharedState->number);
        return result.Success ? std::optional(numbers) : std::nullopt;
    }
    // Counts pages and not reads: one read of five notes takes three calls.
    int Listings() { return server.CountCalls("GET", k_states); }

    // The & and the / would break the address if they weren't escaped; they must arrive as
    // a%26b%2Fc.
    const std::string channel = "a&b/c";
    // Built on parts of the phone's present client, which a Restart would destroy, so the tests
    // here must not restart this phone.
    multiplayer::SharedStateService states{phone->SharedStateService(), phone.client->time, phone->Player(), /*gmPageLimit*/ 2};
    multiplayer::MatchmakingService matchmaking{phone->MatchmakingService()};
};

TEST_F(Multiplayer, AChannelIsReadPageByPageAndThenFromMemoryUntilItChangesOrExpires) {
    // Five notes at two to a page need the offsets 0, 2 and 4, so the first read makes three calls
    // and the last address asks for offset 4.
    std::vector<std::string> ids;
    for (int number = 1; number <= 5; ++number) ids.push_back(Leave(number));
    EXPECT_EQ(Read(), (std::vector{1, 2, 3, 4, 5}));
    EXPECT_THAT(phone.line.sent.back().Url, testing::EndsWith("?channel=a%26b%2Fc&page[offset]=4&page[limit]=2"));
    EXPECT_EQ(Read(), (std::vector{1, 2, 3, 4, 5}));
    EXPECT_EQ(Listings(), 3);
    // After 61 seconds the kept listing has expired, and the three pages are asked for again,
    // which makes six calls.
    Wait(61);
    Read();
    EXPECT_EQ(Listings(), 6);

    // Deleted notes have a listing of their own. An empty one counts as a success when it comes
    // from the backend, but not when it comes from memory.
    EXPECT_EQ(Read(false, true), std::vector<int>());
    EXPECT_EQ(Read(false, true), std::nullopt) << "empty, from memory";
    EXPECT_TRUE(Await(states.TryUpdate(ids[0], SharedNote{9})));
    EXPECT_EQ(phone.line.sent.back().Body,
              R"({"data":{"attributes":{"externalId":null,"sharedStateData":{"number":9}},"id":null,"meta":null,"relationships":null},)"
              R"("WasError":false,"StatusCode":0,"ResponseContentType":null,"ErrorMessage":null,"Headers":null})");
    EXPECT_TRUE(Await(states.TryDelete(ids[1])));
    // Neither listing has expired yet, but both must already show the changes: note 1 now says 9,
    // and note 2 has moved to the deleted ones.
    EXPECT_EQ(Read(), (std::vector{9, 3, 4, 5}));
    EXPECT_EQ(Read(false, true), std::vector{2});
    EXPECT_TRUE(Await(states.TryDelete(ids[2])));
    EXPECT_EQ(Read(false, true), (std::vector{3, 2})) << "the latest first";

    Read();
    const int listings = Listings();
    settings::TimeService& time = phone.client->time;
    // The clock goes back a day, so the listing just read seems to come from the future. By its
    // age alone it would stay valid for more than a day.
    time.SetSyncTime(time.UtcNow() - engine::TimeSpan::Days(1), settings::TimeType::Remote);
    Read();
    EXPECT_GT(Listings(), listings) << "what was read by a clock that was ahead isn't trusted for longer";
}

TEST_F(Multiplayer, AListingThatFailsLeavesNothingAndOneThatNeverEndsIsGivenUp) {
    const std::string id = Leave(1);
    Fail("GET", k_states, 403, 1);
    EXPECT_EQ(Read(), std::nullopt);
    // The failed listing has left no state with this id in memory, so the update is turned down
    // before a PATCH is sent.
    EXPECT_FALSE(Await(states.TryUpdate(id, SharedNote{2})));
    EXPECT_EQ(server.CountCalls("PATCH", k_states), 0);

    int status = 200;
    // Each page repeats the same entry and promises a million in total. A reader that went by the
    // total would ask for half a million pages; this one must stop and keep the entry once.
    phone.line.forge = [&](const backend::HttpRequest& request) {
        backend::HttpResponse page;
        page.ResultCode = request.Url.find("offset]=0") != std::string::npos ? 200 : status;
        page.Body = R"({"data": [{"id": "x", "attributes": {"sharedStateData": {"number": 7}}}], "meta": {"totalItems": 1000000}})";
        return page;
    };
    EXPECT_EQ(Read(true), std::vector{7});
    // The forge holds status by reference, so from now on the first page succeeds and later ones
    // fail. A listing that is cut short counts as failed and doesn't return its first page.
    status = 403;
    EXPECT_EQ(Read(true), std::nullopt);
}

TEST_F(Multiplayer, OnlyThePlayersThatAStateLinksMayChangeIt) {
    const std::string id = Leave(1);
    Phone other(server, clock);
    Connect(other);
    EXPECT_EQ(Await(other->SharedStateService().UpdateSharedState(id, 5))->StatusCode, 403);
    EXPECT_EQ(Await(other->SharedStateService().DeleteSharedState(id))->StatusCode, 403);
    EXPECT_EQ(Await(other->SharedStateService().GetSharedStateList(channel, 0, 9, false))->data[0].relationships.GetPlayerIds(),
              engine::List<std::string>{phone->Id()});
    // Offline, the answer is empty, while a refusal by the server is an answer with a status.
    other->EnterOfflineMode();
    EXPECT_FALSE(Await(other->SharedStateService().GetSharedStateList(channel, 0, 9, false)));
}

TEST_F(Multiplayer, ASearchFindsTheOthersWhoseRecordsPassItsFilters) {
    using enum multiplayer::Comparator;
    using enum multiplayer::ParamName;
    using Filters = multiplayer::FilterParameters;
    server.SetSwitch("invented-traders", false);
    Phone other(server, clock);
    Connect(other);
    multiplayer::RegisterOpponentRequestData record{.group = "g", .strParam01 = "apple", .boolParam01 = true};
    record.intParams[intParam20] = 7;
    const std::string id = Await(other->MatchmakingService().Register(record))->data->id;
    ASSERT_TRUE(Await(matchmaking.TryRegister(record)));
    // The phone lowers the other player's value from 7 to 5, which the searches below rely on. A
    // text can't be counted up, so the next update is refused.
    EXPECT_TRUE(Await(matchmaking.TryUpdate(id, intParam20, multiplayer::UpdateOperation::decrement, 2)));
    EXPECT_FALSE(Await(matchmaking.TryUpdate(id, strParam01, multiplayer::UpdateOperation::increment, 1)));

    // Surplus values are dropped: EqualTo with 5 and 6 sends eq:5, and Between with 4, 6 and 9
    // sends 4:6. Contains doesn't fit a number and leaves the earlier ge:6 standing, while Null
    // takes away the earlier filter on its parameter. In the third case intParam01 is sent first
    // although it was added last.
    const struct {
        Filters filters;
        const char* query;
        int found;
    } k_cases[] = {
        {Filters().With<int>(intParam20, EqualTo, {5, 6}), "&intParam20=eq:5", 1},
        {Filters().With<int>(intParam20, LessThan, {5}), "&intParam20=lt:5", 0},
        {Filters().With<int>(intParam20, LessThanOrEqualTo, {5}).With<int>(intParam01, GreaterThan, {-1}),
         "&intParam01=gt:-1&intParam20=le:5", 1},
        {Filters().With<int>(intParam20, GreaterThanOrEqualTo, {6}).With<int>(intParam20, Contains, {5}), "&intParam20=ge:6", 0},
        {Filters().With<int>(intParam20, Between, {4, 6, 9}), "&intParam20=between:4:6", 1},
        {Filters().With<int>(intParam20, In, {1, 5}).With<bool>(boolParam01, EqualTo, {true}), "&intParam20=in:1,5&boolParam01=eq:True", 1},
        {Filters().With<int>(intParam01, EqualTo, {3}).With<int>(intParam01, Null, {}).With<std::string>(strParam01, Contains, {"pp"}),
         "&strParam01=contains:pp", 1},
    };
    for (const auto& [filters, query, found] : k_cases) {
        const auto results = Await(matchmaking.TryGetOpponents("g", 3, filters));
        EXPECT_THAT(phone.line.sent.back().Url, testing::EndsWith(std::string("?group=g&size=3") + query));
        EXPECT_TRUE(results.success) << query;
        // The phone's own record is never among the results: its value is still 7 and would pass
        // ge:6, yet that search finds nobody.
        EXPECT_EQ(results.opponents.Count(), found) << query;
    }
    EXPECT_FALSE(Await(matchmaking.TryGetOpponents("g", 3, {})).success);
}

}  // namespace
