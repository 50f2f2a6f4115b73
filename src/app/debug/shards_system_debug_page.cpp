#include "app/debug/shards_system_debug_page.h"

#include <charconv>
#include <set>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/text_field.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/account/shards/shard_system_service.h"

namespace debug {

namespace {

const engine::Registered<ShardsSystemDebugPage> s_shardsSystemPage;
const engine::Registered<ShardsSystemCurrencyDebugItem> s_shardsSystemItem;

constexpr int k_infiniteBoostSeconds = 1800;

engine::Maybe<account::GameAccount> ShardsOwner() {
    return framework::AppMono::Service<account::GameAccountService>()->ActiveAccount().get();
}

void AddShards(events::Shard shard, int count) {
    shard.SetCount(count);
    ShardsOwner()->ShardsSystem().AddShard(shard, account::CurrencyChangeReason::Debug, "ShardDebugPage");
}

// The account's stack of this kind, which is made when there is none.
events::Shard& GetShard(const events::Shard& kind) {
    account::ShardInventory& inventory = ShardsOwner()->ShardsSystem().ShardInventory();
    if (!inventory.TryGetShard(kind.Key())) AddShards(kind, 0);
    return *inventory.TryGetShard(kind.Key());
}

}  // namespace

void ShardsSystemCurrencyDebugItem::Describe(engine::Fields& f) {
    using Self = ShardsSystemCurrencyDebugItem;
    f("NameLabel", NameLabel)("AmountInputField", AmountInputField);
    f("OnPlusPressed", &Self::OnPlusPressed)("OnMinusPressed", &Self::OnMinusPressed)("Claim", &Self::Claim);
}

void ShardsSystemCurrencyDebugItem::OnStarted() {
    NameLabel->SetText(Shard.ItemName());
    ShowCount();
    AmountInputField->EditEnded().Add(this, &ShardsSystemCurrencyDebugItem::SetValueFromInputField);
}

void ShardsSystemCurrencyDebugItem::SetValueFromInputField(const std::string& text) {
    int count = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), count);
    if (error == std::errc() && end == text.data() + text.size()) GetShard(Shard).SetCount(std::max(count, 0));
    ShowCount();
}

void ShardsSystemCurrencyDebugItem::OnPlusPressed(int amount) {
    AddShards(Shard, std::max(amount, -GetShard(Shard).Count()));
    ShowCount();
}

void ShardsSystemCurrencyDebugItem::Claim() {
    auto& shards = *framework::AppMono::Service<account::ShardSystemService>();
    if (shards.ShardRedemptionHandler().TryRedeemSingle(Shard.Key())) ShowCount();
}

void ShardsSystemCurrencyDebugItem::ShowCount() {
    AmountInputField->SetTextSilently(std::to_string(ShardsOwner()->ShardsSystem().ShardInventory().GetShardsCount(Shard.Key())));
}

void ShardsSystemDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("CurrencyItemTemplate", CurrencyItemTemplate)("CurrencyItemContainer", CurrencyItemContainer);
    f("TokenRewardCardPacks", TokenRewardCardPacks);
}

void ShardsSystemDebugPage::OnPageOpened() {
    if (ShardsOwner()) {
        AddBoostItems();
        AddTokenItems();
    }
    DebugMenuPage::OnPageOpened();
}

void ShardsSystemDebugPage::OnPageClosed() {
    for (const auto& item : m_currencyItems) item->Object().Destroy();
    m_currencyItems.clear();
    DebugMenuPage::OnPageClosed();
}

void ShardsSystemDebugPage::AddBoostItems() {
    using events::ShardTypeEnum::InventoryItem;
    for (const char* boost : {"InGameBoostDamageSingle", "InGameBoostDamageRow", "InGameBoostDamageColumn", "InGameBoostShuffle"})
        AddCurrencyItem(InventoryItem, {boost, 1});
    for (const std::string boost : {"PreGameBoostLineBomb", "PreGameBoostAreaBomb", "PreGameBoostColourBomb"}) {
        AddCurrencyItem(InventoryItem, {boost, 1});
        AddCurrencyItem(InventoryItem, {"Infinite_" + boost, k_infiniteBoostSeconds});
    }
}

void ShardsSystemDebugPage::AddTokenItems() {
    using events::ShardTypeEnum::Consumable;
    std::set<std::string> listed;
    for (const auto& pack : TokenRewardCardPacks) {
        for (const account::IRewardCardCollection* tokenPack : pack->TokenPacks()) {
            for (const auto& card : tokenPack->ConstantCards()) {
                const auto shard = std::dynamic_pointer_cast<events::Shard>(card->Item());
                if (listed.insert(card->Item()->ItemName()).second && shard) AddCurrencyItem(Consumable, shard->Key(), shard->Theme());
            }
        }
    }
    for (const account::BoardTokenEnum token : engine::EnumValues<account::BoardTokenEnum>()) {
        const std::string name = engine::EnumName(token);
        if (account::GameAccountPlayerToken::IsUnlockableToken(name)) AddCurrencyItem(Consumable, {"Token_" + name, 1});
    }
}

void ShardsSystemDebugPage::AddCurrencyItem(events::ShardTypeEnum type, const events::ShardKey& key, const std::string& theme) {
    auto& item = *Object().GetStage().Create(*CurrencyItemTemplate, CurrencyItemContainer.Get()).Find<ShardsSystemCurrencyDebugItem>();
    item.Shard = GetShard({type, key, 0, theme});
    m_currencyItems.Add(item);
}

}  // namespace debug
