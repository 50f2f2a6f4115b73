/*
 * Serves the scratch cards: one route reports the balance and any unfinished card, the other deals
 * a card or scratches a slot. Both build a Table from the play token and the request's body, which
 * loads the player's stored card for that event, if there is one. A deck is stored in the order in
 * which it will be revealed, so the slots that the player picks decide where items appear, not
 * which come next. Played stores the card before it answers.
 */
#include "stand_ins/server/partner.h"
#include "stand_ins/server/server.h"

// The partner's play service. A card's outcome is drawn when it is dealt. A request that comes twice, because its answer got
// lost, is answered twice and counts once.
namespace stand_ins::partner_card_routes {

namespace {

using partner::Holdings;
using partner::Sweepstakes;

// These depend on each other: a winning card has 4 of the prize and 3 each of 4 others, 4 + 4 * 3
// = 16 slots; a losing one has 5 * 3 = 15 and a filler.
constexpr int k_slots = 16, k_matches = 4, k_itemsOnCard = 5;

struct Card {
    std::string round;
    Array possibleWins;
    Array deck;       // what the scratches reveal, in their order, a slot each
    Array scratched;  // the positions of the scratched slots

    // Checks just the item revealed last. That is enough, as Scratch refuses new slots after a
    // win. After two scratches the item is deck[1], whatever positions were picked.
    std::optional<Value> WonItem() const {
        if (scratched.empty()) return std::nullopt;
        const Value& last = deck[scratched.size() - 1];
        return std::count(deck.begin(), deck.begin() + scratched.size(), last) == k_matches ? std::optional(last) : std::nullopt;
    }

    bool IsCompleted() const { return WonItem() || scratched.size() == deck.size(); }

    Value Response() const {
        Array shown;
        // shown.size() is read before the item is added, so the first position goes with deck[0],
        // the second with deck[1].
        for (const Value& position : scratched) shown.push_back(Object{{"item", deck[shown.size()]}, {"position", position}});
        Value response = Object{{"scratched", shown}, {"possibleWins", possibleWins}, {"isError", false}};
        if (const auto won = WonItem()) response.Set("wonItem", *won);
        return response;
    }
};

// One player with the scratch card that he was dealt last.
class Table {
public:
    explicit Table(const Call& call) : Table(call, partner::BearerOf(call, "play")) {}

    Answer Init() const {
        Value answer = Object{{"balance", m_holdings.Of(Holdings::k_entries)}};
        if (IsCardOpen()) {
            answer.Set("currentRoundId", m_card->round);
            answer.Set("lastPlayIndex", m_card->scratched.size());
            answer.Set("gameResponse", m_card->Response());
        }
        return partner::Reply(m_call, answer);
    }

    Answer Start() {
        // An unfinished card is sent again without a second fee. This comes before the check of
        // the time, so a card that is paid for can be finished after playEnd.
        if (IsCardOpen()) return Played();
        if (m_call.Now() >= m_event.playEnd || !m_event.IsOpenWherePlayerIs(m_call)) throw Refusal(400, "No cards are dealt now");
        const std::int64_t fee = m_event.Amount("entry-fee");
        if (m_holdings.Of(Holdings::k_entries) < fee) return Answer::Json(Object{{"code", "INSUFFICIENT_FUNDS"}}, "application/json", 403);
        m_holdings.Add(Holdings::k_entries, -fee);
        m_card = Deal();
        return Played();
    }

    Answer Scratch(const std::string& round, const Value& position) {
        if (!m_card || m_card->round != round) return Mistake("There is no such round");
        if (position.AsInteger() < 1 || position.AsInteger() > k_slots) return Mistake("There is no such slot");
        // Stands before the check for a finished round: if the answer to the last scratch got
        // lost, its repeat gets that answer again and not a mistake.
        if (std::ranges::count(m_card->scratched, position) > 0) return Played();
        if (m_card->IsCompleted()) return Mistake("The round is over");
        m_card->scratched.push_back(position);
        // Holds for one scratch in a round, the one that reveals the fourth match, so the prize is
        // credited once. Its type is the name under which Holdings counts it.
        if (const auto won = m_card->WonItem()) m_holdings.Add(RequiredText(*won, "type"), Required(*won, "amount").AsInteger());
        return Played();
    }

private:
    Table(const Call& call, const Value& token)
        : m_call(call),
          m_account(RequiredText(token, "sub")),
          m_event(Sweepstakes::Find(call, RequiredText(token, "event"))),
          m_holdings(call, m_account, m_event.id) {
        // Enter in partner_events.cpp sends the game this id together with the token; the two have
        // to belong together.
        if (RequiredText(call.Body("application/json"), "gameInstanceId") != m_event.GameInstanceOf(m_account)) {
            throw Refusal(403, "This game is not the token's");
        }
        if (const auto row = call.Db().First("SELECT * FROM partner_cards WHERE account = ? AND event = ?", {m_account, m_event.id})) {
            m_card = {row->Text("round"), row->Json("wins").AsArray(), row->Json("deck").AsArray(), row->Json("scratched").AsArray()};
        }
    }

    bool IsCardOpen() const { return m_card && !m_card->IsCompleted(); }

    // The item's type, or "nothing".
    std::string DrawPrize() const {
        const std::string setByTester = m_call.GetServer().Switch("sweepstakes-prize").AsText();
        if (!setByTester.empty()) return setByTester;
        // A weight is a number of lots: 6 for nothing and 3 and 1 for two items make a list of 10,
        // of which 6 are "nothing".
        std::vector<std::string> lots(m_event.Amount("weight-of-nothing"), "nothing");
        for (const Value& item : Required(m_event.rules, "items").AsArray()) {
            lots.insert(lots.end(), Required(item, "weight").AsInteger(), RequiredText(item, "type"));
        }
        return m_call.GetServer().Chance().Choose(lots);
    }

    // A prize that is no item's type, such as "nothing", leaves chosen empty, and the card loses.
    // Such a card takes 6 items from the rules, 5 to show and 1 for the last slot, so they have to
    // list at least that many.
    Card Deal() const {
        engine::Random& chance = m_call.GetServer().Chance();
        const std::string prize = DrawPrize();
        Array chosen, others, deck;
        for (const Value& item : Required(m_event.rules, "items").AsArray()) {
            const Value& type = Required(item, "type");
            (type == Value(prize) ? chosen : others).push_back(Object{{"id", type}, {"type", type}, {"amount", Required(item, "amount")}});
        }
        if (!chosen.empty()) deck.assign(k_matches, chosen.front());
        // With a prize this runs 4 times and the deck grows from 4 to 16; without one it runs 5
        // times and stops at 15.
        while (chosen.size() < k_itemsOnCard) {
            chosen.push_back(chance.Take(others));
            deck.insert(deck.end(), k_matches - 1, chosen.back());
        }
        // Fills the remaining slots with other items. A card that loses has three of each of its items: a last slot that stayed
        // covered would seem to hide a fourth.
        while (deck.size() < k_slots) deck.push_back(chance.Take(others));

        // Taking from a list until it is empty shuffles it. Otherwise the prize would come first
        // in both.
        Card card{m_call.GetServer().NewId(16)};
        while (!chosen.empty()) card.possibleWins.push_back(chance.Take(chosen));
        while (!deck.empty()) card.deck.push_back(chance.Take(deck));
        return card;
    }

    // Repeats come through here too. REPLACE writes over the row of this account and event, so a
    // player has one card in an event, and a new one takes the old one's place.
    Answer Played() const {
        m_call.Db().Run("REPLACE INTO partner_cards VALUES (?, ?, ?, ?, ?, ?)",
                        {m_account, m_event.id, m_card->round, m_card->possibleWins, m_card->deck, m_card->scratched});
        return partner::Reply(m_call, Object{{"roundId", m_card->round},
                                             {"playIndex", m_card->scratched.size()},
                                             {"lastPlayIndex", m_card->scratched.size()},
                                             {"roundCompleted", m_card->IsCompleted()},
                                             {"balance", m_holdings.Of(Holdings::k_entries)},
                                             {"gameResponse", m_card->Response()}});
    }

    // Reports a bad move inside an ordinary reply and leaves the stored card and the holdings as
    // they are.
    Answer Mistake(const char* message) const {
        return partner::Reply(m_call, Object{{"gameResponse", Object{{"isError", true}, {"message", message}}}});
    }

    // Initialized in this order: m_holdings is built from m_account and m_event, so they stay
    // before it.
    const Call& m_call;
    const std::string m_account;
    const Sweepstakes m_event;
    Holdings m_holdings;
    std::optional<Card> m_card;
};

Answer Init(Call& call) { return Table(call).Init(); }

Answer Play(Call& call) {
    Table table(call);
    const Value request = call.Body();
    const Value& move = Required(request, "gameRequest");
    return move.AsObject().empty() ? table.Start() : table.Scratch(RequiredText(request, "roundId"), Required(move, "scratchPosition"));
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS partner_cards (
        account TEXT REFERENCES partner_accounts ON DELETE CASCADE, event TEXT, round TEXT, wins TEXT, deck TEXT, scratched TEXT,
        PRIMARY KEY (account, event)))");
    routes.Switch("sweepstakes-prize", "",
                  "What the cards win that are dealt from now on: \"red_1_x1\", \"nothing\"; by chance when empty");
    routes.Post("/scratch/v1/init", Init);
    routes.Post("/scratch/v1/play", Play);
});

}  // namespace

}  // namespace stand_ins::partner_card_routes
