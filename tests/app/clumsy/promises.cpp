#include "app/clumsy/promises.h"

#include "game/shop/shop_service.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/framework/roots/scene_mono.h"

namespace clumsy {

using account::GameAccount;
using OrderState = stand_ins::StandInStore::OrderState;

namespace {

const std::string k_orderMark = "ORDER_";  // which the shop leaves in the account

template <class Service>
engine::Maybe<Service> Find() {
    const auto app = framework::AppMono::Instance();
    return app ? app->GetServiceManager().GetService<Service>() : nullptr;
}

}  // namespace

void Promises::Follow(const std::string& device, GameOnDevice& game) {
    m_device = device;
    m_store = game.Device().store;
    m_hasChosen = false;
    framework::FlowInput::GlobalMessageEvent.Remove(this, &Promises::OnMessage);
    framework::FlowInput::GlobalMessageEvent.Add(this, &Promises::OnMessage);
    ASSERT_TRUE(game.RunUntil([] { return Find<account::GameAccountService>() && Find<shop::ShopService>(); }));
    const auto accounts = Find<account::GameAccountService>();
    accounts->StartingSave.Add(this, &Promises::OnStartingSave);
    accounts->ActiveGameAccountChanged.Add(this, &Promises::OnAccountLoaded);
    Find<shop::ShopService>()->OnPurchaseSucceededEvent.Add(this, &Promises::OnPurchaseSucceeded);
    if (accounts->ActiveAccount()) OnAccountLoaded(accounts->Account());
}

Promises::Saved Promises::Read(GameAccount& account) {
    Saved result{.tag = account.ClientSaveTag().Tag().value_or("")};
    for (const auto type : engine::EnumValues<account::InventoryTypeEnum>())
        result.quantities[type] = account.Inventory().GetQuantity(type);
    result.progress = {account.MatchGameProgress().GetLevelIndex(), account.Board().GetBoardIndex(), {}};
    for (const auto& order : m_store->Orders()) m_orders.insert(order.transactionId);
    for (const std::string& order : m_orders) {
        if (account.Tags().Contains(k_orderMark + order)) result.progress.orders.insert(order);
    }
    return result;
}

// Each local save gives the account a new tag first.
void Promises::OnStartingSave(foundation::IAccount& account) {
    Saved now = Read(static_cast<GameAccount&>(account));
    if (now.tag != m_saved[m_device].tag) m_saved[m_device] = std::move(now);
}

void Promises::OnAccountLoaded(GameAccount& account) {
    const Saved now = Read(account);
    const Saved& before = m_saved[m_device];
    if (now.tag == before.tag) {
        EXPECT_EQ(now.quantities, before.quantities) << m_device;
    }
    if (!std::exchange(m_hasChosen, false)) {
        EXPECT_GE(now.progress.level, before.progress.level) << m_device;
        EXPECT_GE(now.progress.boards, before.progress.boards) << m_device;
        EXPECT_TRUE(std::ranges::includes(now.progress.orders, before.progress.orders)) << m_device << " has forgotten what was paid for";
    }
}

void Promises::OnMessage(const framework::InputFlowMessage& message) {
    const auto scene = framework::SceneMono::Instance();
    const auto top = scene ? scene->GetFlowStack().Top() : nullptr;
    if (!top) return;
    const bool choosesGame = top->Name().ends_with("ConflictResolutionConfirmation") && message.AsString() == "OK";
    const bool signsOut = top->Name() == "FSSocialSignOutPopup" && message.AsString() == "ConfirmButtonPressed";
    if (choosesGame || signsOut) m_hasChosen = m_hasEverChosen = true;
}

void Promises::ExpectAllOrdersDelivered(GameOnDevice& game) {
    const auto isOpen = [](const auto& order) { return order.state == OrderState::Paid; };
    EXPECT_TRUE(game.RunUntil([&] { return std::ranges::none_of(game.Device().store.Orders(), isOpen); })) << "paid for and not delivered";
    if (m_hasEverChosen) return;  // what he has bought in a game that he gave up is gone with it
    for (const auto& order : game.Device().store.Orders()) {
        if (order.state != OrderState::Confirmed) continue;
        ++m_confirmed;
        EXPECT_TRUE(game.Account().Tags().Contains(k_orderMark + order.transactionId)) << order.productId;
    }
    EXPECT_GE(m_deliveries, m_confirmed);
}

}  // namespace clumsy
