#include "app/clumsy/promises.h"

#include "game/shop/cards/shop_item_monos.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/framework/roots/scene_mono.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "rules/analytics/sessions/session_model.h"
#include "rules/shop/shop_service.h"
#include "rules/social/trades/matchmaking_trade_service.h"
#include "services/backend/game_manager_service.h"
#include "services/events/event.h"
#include "services/events/event_service.h"

namespace clumsy {

using account::GameAccount;
using OrderState = stand_ins::StandInStore::OrderState;

namespace {

const std::string k_orderMark = "ORDER_";  // begins the tag that the shop leaves in the account for each order

template <class Service>
engine::Maybe<Service> Find() {
    const auto app = framework::AppMono::Instance();
    return app ? app->GetServiceManager().GetService<Service>() : nullptr;
}

std::string Differences(const std::map<std::string, int>& now, const std::map<std::string, int>& before) {
    std::string text;
    for (const auto& [type, quantity] : now) {
        const auto was = before.find(type);
        if (was != before.end() && was->second != quantity) text += fmt::format("{} {} was {}. ", type, quantity, was->second);
    }
    return text;
}

template <class Boost>
void AddIntroduced(const account::GameAccountConceptIntroductionProgress<Boost>& introductions, std::set<std::string>& received) {
    for (const auto boost : engine::EnumValues<Boost>()) {
        if (introductions.GetConceptIntroductionStatus(boost) == account::ConceptIntroductionStateEnum::RewardPaid)
            received.insert(std::string(engine::EnumName(boost)));
    }
}

std::string Top() {
    const auto scene = framework::SceneMono::Instance();
    const auto top = scene ? scene->GetFlowStack().Top() : nullptr;
    return top ? top->Name() : "";
}

}  // namespace

void Promises::Follow(const std::string& device, GameOnDevice& game) {
    m_device = device;
    m_hasOtherGame = false;
    m_store = game.Device().store;
    m_engine = game.Engine();
    framework::FlowInput::GlobalMessageEvent.Remove(this, &Promises::OnMessage);
    framework::FlowInput::GlobalMessageEvent.Add(this, &Promises::OnMessage);
    ASSERT_TRUE(game.RunUntil(
        [] { return Find<account::GameAccountService>() && Find<shop::ShopService>() && Find<social::MatchmakingTradeService>(); }));
    const auto accounts = Find<account::GameAccountService>();
    accounts->StartingSave.Add(this, &Promises::OnStartingSave);
    accounts->ActiveGameAccountChanged.Add(this, &Promises::OnAccountLoaded);
    Find<shop::ShopService>()->OnPurchaseSucceededEvent.Add(this, &Promises::OnPurchaseSucceeded);
    Find<social::MatchmakingTradeService>()->OnHandleRewardsEvent.Add(this, &Promises::OnTraded);
    if (accounts->ActiveAccount()) OnAccountLoaded(accounts->Account());
}

Promises::Saved Promises::Read(GameAccount& account) {
    // Saves of one frame have the same moment, except one as the game loses the focus: input comes before the frame's time steps.
    Saved result{.tag = account.ClientSaveTag().Tag().value_or(""),
                 .begun = account.Facet<analytics::GameAccountSessionModel>().FirstStart(),
                 .moment = {m_engine->Clock().UtcNow(), m_engine->Time().Frame()}};
    for (const auto type : engine::EnumValues<account::InventoryTypeEnum>()) {
        // The tag of the save is kept in the inventory, too, but is nothing that the player owns.
        if (type != account::InventoryTypeEnum::ClientSaveTag)
            result.quantities[std::string(engine::EnumName(type))] = account.Inventory().GetQuantity(type);
    }
    // When the studio holds levels back for a while, the level that the player had reached counts.
    const int level = std::max(account.MatchGameProgress().GetLevelIndex(), account.Ints().GetValueOrDefault("MGP_ReachedLevel"));
    result.progress = {level, account.Board().GetBoardIndex(), {}};
    for (const auto& order : m_store->Orders()) m_orders.insert(order.transactionId);
    for (const std::string& order : m_orders) {
        if (account.Tags().Contains(k_orderMark + order)) result.progress.received.insert(order);
    }
    AddIntroduced(account.InGameBoostIntroductionProgress(), result.progress.received);
    AddIntroduced(account.PreGameBoostIntroductionProgress(), result.progress.received);
    const auto events = foundation::ServiceManager::Get<events::EventService>();
    if (!events) return result;
    for (const auto& [id, event] : events->GetAllEvents()) {
        for (const events::RewardPtr& reward : event->Rewards()) result.rewards[id + " " + reward->Id] = reward->IsClaimed();
    }
    return result;
}

// Checks what is about to be saved on the device. Each new save has a new tag; with the old one, nothing has changed.
void Promises::OnStartingSave(foundation::IAccount& account) {
    ExpectNoHalfSave();
    EXPECT_FALSE(static_cast<GameAccount&>(account).IsInExchange()) << "a die is spent here, or given for nothing";
    Saved now = Read(static_cast<GameAccount&>(account));
    if (m_hasDeleted || now.tag == m_saved[m_device].tag) return;
    // A game that the player has chosen on the other device may be saved here before OnAccountLoaded has told of it.
    const bool hasOtherGame = m_hasOtherGame || m_choosers.contains(m_device) || m_followers.contains(m_device);
    if (!hasOtherGame) ExpectNoRewardTwice(now);
    // The battery may die between two saves of one frame, so each must be right by itself. Lives and boosts are left out: those
    // that the player takes into a level may still be in the first save.
    std::map<std::string, int> quantities = now.quantities;
    std::erase_if(quantities, [](const auto& entry) { return entry.first == "Lives" || entry.first.starts_with("PreGameBoost"); });
    // Goods and rewards that come only once must be in the same save as the note that they have come, or they would come again.
    // Something else may be saved in that very frame.
    const Progress& before = m_saved[m_device].progress;
    const bool bringsGoods = now.progress.received != before.received || now.progress.level != before.level;
    const bool bringsReward =
        std::ranges::any_of(now.rewards, [&](const auto& reward) { return reward.second && !m_saved[m_device].rewards[reward.first]; });
    if (now.moment == m_saved[m_device].moment && !bringsGoods && !bringsReward)
        m_halfSaved = Differences(quantities, m_saved[m_device].quantities);
    if (hasOtherGame) now.rewards.clear();
    if (!hasOtherGame) now.rewards.merge(m_saved[m_device].rewards);  // keeps the rewards of events that aren't listed just now
    m_saved[m_device] = std::move(now);
}

void Promises::ExpectNoHalfSave() { EXPECT_EQ(std::exchange(m_halfSaved, ""), ""); }

void Promises::ExpectNoRewardTwice(const Saved& now) const {
    const auto& before = m_saved.at(m_device).rewards;
    for (const auto& [id, isClaimed] : now.rewards) {
        const auto isOfThisReward = [&id](const std::string& event) { return id.find(event) != std::string::npos; };
        if (std::ranges::any_of(m_withdrawnEvents, isOfThisReward)) continue;
        const auto found = before.find(id);
        EXPECT_TRUE(isClaimed || found == before.end() || !found->second) << id << " can be claimed again";
    }
}

void Promises::OnAccountLoaded(GameAccount& account) {
    const Saved now = Read(account);
    Saved before = std::exchange(m_saved[m_device], now);
    m_saved[m_device].rewards.clear();
    // Whether the device still has the game that was left on it. The game that the player chose has yet to come from the other
    // device.
    const bool isAsLeft = now.tag == before.tag;
    const bool hasChosenHere = m_choosers.erase(m_device) > 0;
    const bool hasChosen = hasChosenHere || (!isAsLeft && m_followers.erase(m_device) > 0);
    if (!hasChosenHere && !m_hasDeleted && before.begun.ticks != 0)
        EXPECT_EQ(now.begun, before.begun) << m_device << " has another player's game, unasked";
    m_hasOtherGame |= hasChosen;
    if (m_hasOtherGame) m_saved[m_device].moment = {};  // the loaded game may lack something that its first save here puts right
    if (hasChosen || m_hasDeleted) return;
    m_saved[m_device].rewards = before.rewards;
    // Loading the game may open the league's board, which gives the player one die.
    int& leagueDice = before.quantities["EndOfContentDice"];
    if (leagueDice == 0 && account.Board().EndOfContentBoardActive()) leagueDice = std::min(now.quantities.at("EndOfContentDice"), 1);
    // Quantities are compared only with what this device has saved itself: after damage, what could still be read gives way to the
    // backend's copy of the same save.
    const bool isFirstCopy = before.moment != Saved().moment;
    if (now.tag == before.tag && isFirstCopy) EXPECT_EQ(Differences(now.quantities, before.quantities), "") << m_device;
    EXPECT_GE(now.progress.level, before.progress.level) << m_device;
    EXPECT_GE(now.progress.boards, before.progress.boards) << m_device;
    EXPECT_TRUE(std::ranges::includes(now.progress.received, before.progress.received)) << m_device << " has forgotten what he was given";
}

void Promises::OnMessage(const framework::InputFlowMessage& message) {
    if (const auto* const price = dynamic_cast<const shop::FIPurchaseButtonMessage*>(&message))
        m_offers[price->ShopItem->packID].insert(foundation::Json::Serialize(price->ShopItem->payouts));
    const bool choosesGame = Top().ends_with("ConflictResolutionConfirmation") && message.AsString() == "OK";
    const bool signsOut = Top() == "FSSocialSignOutPopup" && message.AsString() == "ConfirmButtonPressed";
    m_hasDeleted |= Top() == "FSDeleteDataWarningPopup" && message.AsString() == "DeleteButtonPressed";
    if (choosesGame) {
        for (const auto& [device, saved] : m_saved) m_followers.insert(device);
        m_followers.erase(m_device);
    }
    if (choosesGame || signsOut) ReleaseFrom(m_device);
}

void Promises::ReleaseFrom(const std::string& device) {
    m_choosers.insert(device);
    m_hasEverChosen = true;
}

void Promises::OnGameDeleted(const std::string& guest) {
    ReleaseFrom(m_device);
    if (!guest.empty()) m_lostGuests.insert(guest);
}

void Promises::ReleaseFromBackend(const std::string& device) {
    ReleaseFrom(device);
    m_followers.insert(device);
}

void Promises::OnPurchaseSucceeded(const shop::ShopItem& item) {
    ++m_deliveries;
    const auto offers = m_offers.find(item.packID);
    const std::string goods = foundation::Json::Serialize(item.payouts);
    if (offers == m_offers.end() || m_unnotedOffers.contains(item.packID)) return;
    EXPECT_TRUE(offers->second.contains(goods)) << item.packID << " was not offered with " << goods;
}

// Forgets which goods each pack promised. The other device may offer the pack once more, with other goods, before the order comes.
void Promises::ForgetOffers() {
    for (const auto& [pack, goods] : m_offers) m_unnotedOffers.insert(pack);
}

// A trade is saved at once, whatever else the frame has brought. So two saves of that frame may differ, and no half save is
// reported.
void Promises::OnTraded(const engine::List<events::Shard>&) {
    m_halfSaved.clear();
    EXPECT_FALSE(Find<account::GameAccountConflictMonitoringService>()->MayGameGiveWay())
        << "this game may be given up, and the trade with it";
}

void Promises::ExpectAllOrdersDelivered(GameOnDevice& game) {
    ExpectNoHalfSave();
    if (m_hasDeleted) return;
    // An order that was paid by a player who has signed out waits for him, and doesn't count here.
    const std::string player = foundation::ServiceManager::Get<backend::GameManagerService>()->Id();
    const auto isOpen = [&](const auto& order) {
        return order.state == OrderState::Paid &&
               (order.accountId.empty() || order.accountId == player || m_lostGuests.contains(order.accountId));
    };
    const auto isOfLostGuest = [&](const auto& order) { return isOpen(order) && m_lostGuests.contains(order.accountId); };
    if (std::ranges::any_of(game.Device().store.Orders(), isOfLostGuest)) {
        game.RunUntil([] { return false; }, 600);  // until the store has told the game of these orders
        game.Sleep(engine::TimeSpan::Days(8));
    }
    EXPECT_TRUE(game.RunUntil([&] { return std::ranges::none_of(game.Device().store.Orders(), isOpen); })) << "paid for and not delivered";
    for (const auto& order : game.Device().store.Orders()) {
        if (order.state != OrderState::Confirmed) continue;
        ++m_confirmed;
        // An order's tag is gone when the player has given up the game in which he bought.
        EXPECT_TRUE(m_hasEverChosen || game.Account().Tags().Contains(k_orderMark + order.transactionId)) << order.productId;
    }
}

void Promises::ExpectNoOrderDeliveredTwice() const {
    if (!m_hasEverChosen && !m_hasDeleted) EXPECT_EQ(m_deliveries, m_confirmed);
}

void Promises::ExpectEveryPlayerToHaveHisOwn(stand_ins::Database& servers) const {
    for (const auto& [account, name] : {std::pair("anna", "Anna"), {"ben", "Ben"}}) {
        const auto isOthers = [&](const stand_ins::Row& row) {
            return !servers.First("SELECT 1 FROM social_links WHERE player = ? AND account = ?", {row.Text("player"), account});
        };
        for (const stand_ins::Row& row : servers.All("SELECT player, data FROM player_states")) {
            if (row.Text("data").find(fmt::format(R"("{}")", account)) != std::string::npos) EXPECT_FALSE(isOthers(row)) << account;
        }
        for (const stand_ins::Row& row : servers.All("SELECT player, data FROM profiles")) {
            const engine::Value profile = row.Json("data");
            const engine::Value* const shown = profile.IsObject() ? profile.Find("SocialFirstName") : nullptr;
            if (shown && *shown == engine::Value(name)) EXPECT_FALSE(isOthers(row)) << name;
        }
    }
}

}  // namespace clumsy
