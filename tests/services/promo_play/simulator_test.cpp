/*
 * Plays a LocalPromotionalPlayAdaptor by one set of rules and checks what it grants, shows and
 * pays. The fixture owns what outlives a run of the game: the folder, the clock, the seed and the
 * log. A Run holds the engine, the stores and the adaptor, and Restart builds a new one on the
 * same folder, so progress that survives must have come from the files. The tests move the clock
 * by hand, pay tokens to start a card and scratch it slot by slot until it is decided.
 */
#include <gmock/gmock.h>

#include "engine/base/random.h"
#include "fake_clock.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/framework/time/time_provider.h"
#include "log_lines.h"
#include "services/promo_play/simulator/local_promotional_play_adaptor.h"
#include "temp_folder.h"
#include "test_engine.h"

namespace promo_play::simulator_test {

using enum RequestResult;
using testing::ElementsAre;

// The events overlap: "year" runs through all of 2026, "spring" from 10:00 to 14:00 on the day
// that SetTime uses. "GONE" rewards the set "gone", which collectionSetItems doesn't define. "F"
// is not among the card's revealables, yet its "rocket" can be won.
constexpr const char* k_rules = R"({
    "events": {
        "spring": {"EventId": "spring", "EntryTokenCost": 2, "StartTime": "2026-03-14T10:00:00Z", "AmoeCutoffTime": "2026-03-14T12:30:00Z",
                   "GraceStartTime": "2026-03-14T13:00:00Z", "EndTime": "2026-03-14T14:00:00Z"},
        "year": {"EventId": "year", "StartTime": "2026-01-01T00:00:00Z", "AmoeCutoffTime": "2027-01-01T00:00:00Z",
                 "GraceStartTime": "2027-01-01T00:00:00Z", "EndTime": "2027-01-01T00:00:00Z"}},
    "eventFreeTokensAwarded": {"spring": 5},
    "eventAmoeConfigurations": {
        "spring": {"TokensGrantedPerAMOERequest": 5, "AmoeTokenType": "SE", "AmoeWindowTokenLimit": 2, "AmoeWindowSeconds": 3600}},
    "eventCollectionSetRewards": {"spring": {"EventId": "spring", "CollectionSetRewards": {"red": "RED", "gone": "GONE"}}},
    "collectionSetItems": {"red": {"CollectionSetId": "red", "SetItemIds": ["hat", "tie", "cane"]}},
    "payoutMode": "EntryToken", "entryTokenSelectionMode": "Cyclic", "collectableSelectionMode": "Cyclic",
    "entryTokenWeights": {"spring": {"weights": {"few": 1, "many": 1}}},
    "eventInGameItemWeights": {"spring": {"weights": {"rocket": 1}}},
    "eventCardConfig": {
        "spring": {"revealables": ["A", "B", "C", "D", "E"], "slots": 16, "maxReveals": 16, "requiredMatches": 4, "numCardRevealables": 5}},
    "revealableToReward": {
        "A": {"rewardType": "SE", "id": "few", "quantity": 3}, "B": {"rewardType": "SE", "id": "many", "quantity": 30},
        "C": {"rewardType": "sticker", "id": "hat", "quantity": 1}, "D": {"rewardType": "sticker", "id": "tie", "quantity": 1},
        "E": {"rewardType": "sticker", "id": "cane", "quantity": 1}, "F": {"rewardType": "boost", "id": "rocket", "quantity": 1}},
    "typeStringToRewardType": {"SE": "EntryTokens", "sticker": "CollectableItem", "boost": "InGameItem"}})";

// Tests of the simulated sweepstakes. Each run begins with nothing but the player's files and the rules.
class Simulator : public testing::Test, public framework::ITimeProvider {
protected:
    struct Run {
        explicit Run(Simulator& test)
            : files(test.folder.Path()), random(test.seed), adaptor({files, resources, test, records, test.clock, random}) {
            adaptor.LoadFullConfigurationFromJson(k_rules);
        }

        TestEngine engine;
        foundation::EngineResourceLoader resources{engine->GetAssets()};
        foundation::UnencryptedFileSystem files;
        foundation::EncryptedFileSystem encryptedFiles{files, "a pass phrase", engine->Clock()};
        foundation::DataStoreManager records{files, encryptedFiles};
        engine::Random random;
        // Stays last, because it is built from the members above and has to be destroyed before
        // them.
        LocalPromotionalPlayAdaptor adaptor;
    };

    Simulator() {
        SetTime(10, 0);
        Restart();
    }

    engine::DateTime UtcNow() const override { return clock.now; }
    void SetTime(int hour, int minute) { clock.now = engine::DateTime::Utc(2026, 3, 14, hour, minute); }

    // The generator starts from the same seed again and k_rules is loaded anew, so a mode set
    // through client is lost and has to be set again.
    void Restart() {
        run.reset();
        run.emplace(*this);
        client = &run->adaptor;
    }

    int Balance() { return client->TryGetEntryTokenBalance().Result().value; }

    // Scratches the slots of a card until it is decided, and returns what it showed and paid.
    ScratchResult ScratchToTheEnd(int slot = 1) {
        // Goes up from the given slot until a scratch is more than a plain Success. Reward and
        // NoReward end the card, but a slot that was scratched before also stops the loop, with
        // Invalid.
        for (;; ++slot) {
            const auto [result, scratch] = client->TryScratch(slot).Result();
            if (result != Success || scratch->Result != ScratchResultType::Success) return scratch.value();
        }
    }
    std::string PlayForReward() {
        // Pays for the "spring" card about to start, so a long series can't run out of tokens. The
        // id returned is empty if the card wins nothing.
        client->AddEntryTokens(2);
        EXPECT_EQ(client->TryStartPlay().Result().result, Success);
        return ScratchToTheEnd().Reward->id;
    }
    std::vector<std::string> PlayForRewards(int count) {
        std::vector<std::string> rewards;
        while (count-- > 0) rewards.push_back(PlayForReward());
        return rewards;
    }

    static int CountOf(const EventCardState& card, const std::string& symbol) {
        return static_cast<int>(std::ranges::count_if(card.RevealedSlots, [&](const auto& slot) { return slot.second.id == symbol; }));
    }

    LogLines log;
    FakeClock clock;
    const TempFolder folder;
    std::uint64_t seed = 1;
    std::optional<Run> run;
    LocalPromotionalPlayAdaptor* client = nullptr;
};

// Windows of 3600 seconds allow two grants each. At 10:59 the window is 600 to 660 and the third
// request fails; a minute later a new window counts from zero. The one at 12:29 ends at 750
// instead of 780, because the cutoff shortens it.
TEST_F(Simulator, GrantsFreeEntriesInWindowsUntilTheCutoff) {
    const struct {
        int hour, minute;
        std::vector<RequestResult> requests;
        int windowStart, windowEnd;  // in minutes since midnight; 0 for none
    } cases[] = {{10, 59, {Success, Success, FailedLimitExceeded}, 600, 660},
                 {11, 0, {Success, Success, FailedLimitExceeded}, 660, 720},
                 {12, 29, {Success}, 720, 750},
                 {12, 30, {FailedInCutoff}, 0, 0},
                 {13, 0, {FailedInGracePeriod}, 0, 0},
                 {14, 0, {FailedLimitExceeded}, 0, 0}};  // by then the other event runs, which has no free entries
    for (const auto& [hour, minute, requests, windowStart, windowEnd] : cases) {
        SCOPED_TRACE(testing::Message() << hour << ":" << minute);
        SetTime(hour, minute);
        // Utc gets the whole count as minutes, so 750 has to become 12:30.
        const auto timeOf = [](int minutes) { return minutes == 0 ? engine::DateTime() : engine::DateTime::Utc(2026, 3, 14, 0, minutes); };
        const AMOEState before = client->TryGetAMOEStatus().Result().value.value();
        EXPECT_EQ(before.granted, 0);
        EXPECT_EQ(before.tumblingWindow, (TumblingWindow{timeOf(windowStart), timeOf(windowEnd)}));
        for (const RequestResult expected : requests) EXPECT_EQ(client->TryAMOERequest("any").Result().result, expected);
    }
    // Back from 14:00 into the last minute of "spring". Two, two and one requests succeeded, so 5
    // grants of 5 tokens join the 5 free ones: 30.
    SetTime(13, 59);
    EXPECT_EQ(Balance(), 5 + 5 * 5);

    // "year" ends at exactly this moment, which no longer belongs to it.
    clock.now = engine::DateTime::Utc(2027, 1, 1);
    EXPECT_EQ(client->TryGetAMOEStatus().Result().result, FailedNoEventActive);
    EXPECT_EQ(client->TryAMOERequest("any").Result().result, Failed);
    EXPECT_EQ(client->TryGetActiveEvent().Result().result, FailedNoEventActive);
}

TEST_F(Simulator, TakesTheFirstEventThatRunsWhateverIsTheWorkingOne) {
    client->SetEventId("year");
    EXPECT_TRUE(client->IsEventActive().Result().value);
    EXPECT_EQ(client->TryGetEventInfo().Result().value->EventId, "spring");
    client->SetEventId("none");
    EXPECT_FALSE(client->IsEventActive().Result().value);

    client->SetPayoutMode(PayoutMode::Nothing);
    // "new" starts earlier than "spring" and comes first both by name and in this text, yet
    // "spring" stays the active event: the merge updates it in its place. The cost of 9 shows that
    // the new values count.
    client->MergeConfigurationFromJson(R"({"payoutMode": 1, "events": {
        "new": {"EventId": "new", "StartTime": "2026-01-01T00:00:00Z", "EndTime": "2027-01-01T00:00:00Z"},
        "spring": {"EventId": "spring", "EntryTokenCost": 9, "StartTime": "2026-03-14T00:00:00Z", "EndTime": "2026-03-15T00:00:00Z"}}})");
    EXPECT_EQ(client->TryGetActiveEvent().Result().value->EntryTokenCost, 9);
    EXPECT_EQ(client->GetPayoutMode(), PayoutMode::Nothing);

    // Text that can't be parsed is logged and leaves the rules as they were. An empty object is a
    // valid full configuration: it removes the events and brings back the default payout mode.
    client->LoadFullConfigurationFromJson("{");
    EXPECT_EQ(log.errors.size(), 1);
    EXPECT_EQ(client->TryGetActiveEvent().Result().value->EntryTokenCost, 9);
    client->LoadFullConfigurationFromJson("{}");
    EXPECT_EQ(client->GetPayoutMode(), PayoutMode::RandomWeighted);
    EXPECT_EQ(client->TryStartPlay().Result().result, FailedNoEventActive);
}

TEST_F(Simulator, KeepsACardOverARestartAndPaysForItOnce) {
    EXPECT_EQ(client->TryScratch(1).Result().result, FailedNoGameInProgress);
    EXPECT_EQ(client->TryStartPlay().Result().result, Success);
    EXPECT_EQ(client->TryStartPlay().Result().result, SuccessGameAlreadyInProgress);
    EXPECT_EQ(Balance(), 3);

    const EventCardState begun = client->TryScratch(16).Result().value->EventCardState.value();
    // These requests succeed but the scratches are Invalid: 0 and 17 lie outside the slots 1 to
    // 16, and 16 has just been scratched. They mustn't change the card that is compared after the
    // restart.
    for (const int slot : {0, 16, 17}) EXPECT_EQ(client->TryScratch(slot).Result().value->Result, ScratchResultType::Invalid);
    Restart();
    EXPECT_EQ(client->TryGetEventCardState().Result().value, begun);

    // Slot 16 is open already, so the card has to be decided by slot 15 at the latest. Four "A"
    // pay "few", which is 3 tokens.
    const ScratchResult end = ScratchToTheEnd();
    EXPECT_EQ(end.Result, ScratchResultType::Reward);
    EXPECT_EQ(end.Reward->id, "few");
    EXPECT_EQ(CountOf(*end.EventCardState, "A"), 4);
    EXPECT_EQ(Balance(), 3 + 3);
    EXPECT_EQ(client->TryGetEventCardState().Result().result, FailedNoGameInProgress);

    // ResetPlayState drops the open card without giving its price back: from 6 tokens, three
    // starts leave 4, 2 and 0, and a fourth can't be paid.
    for (int balance = 4; balance >= 0; balance -= 2) {
        client->ResetPlayState();
        EXPECT_EQ(client->TryStartPlay().Result().result, Success);
        EXPECT_EQ(Balance(), balance);
    }
    client->ResetPlayState();
    EXPECT_EQ(client->TryStartPlay().Result().result, FailedInsufficientBalance);
    client->ResetEntryTokens();
    EXPECT_EQ(Balance(), 5);
    // With 5 tokens and no open card, only the grace period is left to refuse the start.
    SetTime(13, 0);
    EXPECT_EQ(client->TryStartPlay().Result().result, FailedInGracePeriod);
}

TEST_F(Simulator, ShowsNoFullMatchOnACardThatWinsNothing) {
    client->SetPayoutMode(PayoutMode::Nothing);
    for (int game = 0; game < 3; ++game) {
        client->AddEntryTokens(2);
        client->TryStartPlay();
        const ScratchResult end = ScratchToTheEnd();
        EXPECT_EQ(end.Result, ScratchResultType::NoReward);
        EXPECT_EQ(end.EventCardState->RevealedSlots.size(), 16);
        // Five symbols shown three times at most fill 15 slots, so at least one of the 16 has to
        // show something else.
        for (const char* symbol : {"A", "B", "C", "D", "E"}) EXPECT_LT(CountOf(*end.EventCardState, symbol), 4);
    }
}

TEST_F(Simulator, TakesNoTokensForACardThatCannotBeDealt) {
    // The first layout has no entry for "spring", the second allows more reveals than it has
    // slots, the third allows 8 reveals on 15 slots, and the fourth asks for no matches. The start
    // has to fail before the price is taken, so the balance is 5 after each.
    const char* const layouts[] = {
        R"({})", R"({"spring": {"revealables": ["A", "B"], "slots": 15, "maxReveals": 16, "requiredMatches": 4, "numCardRevealables": 5}})",
        R"({"spring": {"revealables": ["A", "B", "C", "D", "E"], "slots": 15, "maxReveals": 8, "requiredMatches": 4, "numCardRevealables": 5}})",
        R"({"spring": {"revealables": ["A", "B"], "slots": 16, "maxReveals": 16, "requiredMatches": 0, "numCardRevealables": 1}})"};
    for (const char* layout : layouts) {
        SCOPED_TRACE(layout);
        auto rules = foundation::Json::Deserialize<LocalPromotionalPlayConfiguration>(k_rules);
        // The other rules stay as they are. The empty layout makes its point only if Populate
        // replaces the old map instead of adding to it.
        foundation::Json::Populate(std::string(R"({"eventCardConfig": )") + layout + "}", rules);
        client->LoadFullConfiguration(rules);
        EXPECT_EQ(client->TryStartPlay().Result().result, Failed);
        EXPECT_EQ(client->TryGetEventCardState().Result().result, FailedNoGameInProgress);
        EXPECT_EQ(Balance(), 5);
    }
}

TEST_F(Simulator, PaysWhatTheModesSay) {
    client->SetPayoutMode(PayoutMode::CyclicType);
    client->SetInGameItemSelectionMode(ItemSelectionMode::RandomEqual);
    // The types take turns: nothing, tokens, a collectable, an item. Tokens and collectables also
    // keep turns of their own, so the second round pays "many" and "tie". "rocket" is the only
    // item, so the random choice can't change the result.
    EXPECT_THAT(PlayForRewards(8), ElementsAre("", "few", "hat", "rocket", "", "many", "tie", "rocket"));

    const auto withWeights = [&](const char* weights) {
        auto rules = foundation::Json::Deserialize<LocalPromotionalPlayConfiguration>(k_rules);
        // k_rules names another mode, and a full load would put that in place of one set through
        // client.
        rules.payoutMode = PayoutMode::RandomWeighted;
        foundation::Json::Populate(std::string(R"({"eventRewardWeights": {"spring": {"weights": )") + weights + "}}}", rules);
        client->LoadFullConfiguration(rules);
        return PlayForRewards(3);
    };
    EXPECT_THAT(withWeights(R"({"Nothing": 0, "InGameItem": 0, "EntryTokens": 1})"), ElementsAre("few", "many", "few"));
    // Type names count with their case, so here no type gets a weight and the cards win nothing.
    EXPECT_THAT(withWeights(R"({"entrytokens": 1})"), ElementsAre("", "", ""));
}

TEST_F(Simulator, FillsACollectionAndRedeemsIt) {
    // The set "GONE" needs no pieces, but the player hasn't won anything yet.
    EXPECT_EQ(client->TryInitiateRedemption("GONE").Result().result, Failed);
    client->SetPayoutMode(PayoutMode::Collectable);
    EXPECT_THAT(PlayForRewards(2), ElementsAre("hat", "tie"));
    // "cane" is still missing. The next two wins complete the set, and now that the player owns
    // something, "GONE" is on offer too.
    EXPECT_EQ(client->TryInitiateRedemption("RED").Result().result, Failed);
    EXPECT_THAT(PlayForRewards(2), ElementsAre("cane", "hat"));

    EXPECT_THAT(client->TryGetActiveRedeemableSets().Result().value->FindRedeemableSets(), ElementsAre("RED", "GONE"));
    EXPECT_EQ(client->TryInitiateRedemption("RED").Result().value, LocalPromotionalPlayAdaptor::k_playerEmail);
    Restart();
    client->SetPayoutMode(PayoutMode::Collectable);
    EXPECT_THAT(client->TryGetActiveRedeemableSets().Result().value->FindRedeemableSets(), ElementsAre("GONE"));
    // "tie" follows the "hat" won before the restart, so the turn is kept in the files. The three
    // pieces would fill "red" again, hence the reset before the last request.
    EXPECT_THAT(PlayForRewards(3), ElementsAre("tie", "cane", "hat"));
    client->ResetCollectionItems();
    EXPECT_EQ(client->TryInitiateRedemption("RED").Result().result, Failed);
}

TEST_F(Simulator, DecidesLateAnswersOneAfterTheOther) {
    client->TryAMOERequest("any");
    client->SetAsyncDelay(1000);
    // Only one of the window's two grants is left when both requests are made. The second can fail
    // only if it is decided after the first has been booked; the same holds for the two starts, of
    // which one may cost tokens.
    const auto first = client->TryAMOERequest("any"), second = client->TryAMOERequest("any");
    const auto card = client->TryStartPlay(), sameCard = client->TryStartPlay();
    run->engine->RunFrame(0.1f);
    EXPECT_FALSE(first.IsCompleted());
    // Six steps of the clock give the four answers time to fall due in turn.
    for (int frame = 0; frame < 6; ++frame) {
        clock.Advance(engine::TimeSpan::Seconds(1));
        run->engine->RunFrame(0.1f);
    }
    EXPECT_EQ(first.Result().result, Success);
    EXPECT_EQ(second.Result().result, FailedLimitExceeded);
    EXPECT_EQ(card.Result().result, Success);
    EXPECT_EQ(sameCard.Result().result, SuccessGameAlreadyInProgress);
    EXPECT_EQ(Balance(), 5 + 2 * 5 - 2) << "only one card may be paid for";
}

}  // namespace promo_play::simulator_test
