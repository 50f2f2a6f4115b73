#pragma once

#include "kit/debug/debug_menu_page.h"
#include "rules/account/reward_cards/reward_card_packs.h"
#include "rules/events/shard.h"

namespace engine {
class TextField;
}

namespace debug {

// A row for one kind of shard: its count to type in or step, and a button that redeems a set.
class ShardsSystemCurrencyDebugItem : public engine::Component {
public:
    events::Shard Shard;

    // Sets the count. Nobody is told, and nothing is saved.
    void SetValueFromInputField(const std::string& text);
    void OnPlusPressed(int amount);
    void OnMinusPressed(int amount) { OnPlusPressed(amount); }  // the button's amount is below 0 already
    void Claim();

    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    void ShowCount();

    engine::Ref<engine::Label> NameLabel;
    engine::Ref<engine::TextField> AmountInputField;
};

// Has a row for each kind of shard that a tester may want. Opening the page gives the account an empty stack of those that it lacks.
class ShardsSystemDebugPage : public DebugMenuPage {
public:
    void OnPageOpened() override;
    void OnPageClosed() override;

    void Describe(engine::Fields& f) override;

private:
    void AddBoostItems();
    void AddTokenItems();
    void AddCurrencyItem(events::ShardTypeEnum type, const events::ShardKey& key, const std::string& theme = {});

    engine::Shared<engine::Template> CurrencyItemTemplate;
    engine::Ref<engine::SceneObject> CurrencyItemContainer;
    // each kind of shard in the token packs of these card packs gets a row
    engine::List<std::shared_ptr<account::RewardCardPack>> TokenRewardCardPacks;
    engine::List<engine::Ref<ShardsSystemCurrencyDebugItem>> m_currencyItems;
};

}  // namespace debug
