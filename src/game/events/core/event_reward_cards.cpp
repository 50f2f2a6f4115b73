#include "game/events/core/event_reward_cards.h"

#include "engine/data/fields.h"
#include "kit/foundation/log_utils.h"
#include "services/events/event.h"

namespace events {

namespace {

struct RemoteRewardCard : account::IRewardCard {
    static constexpr const char* k_itemType = "Reward";
    std::string name;
    inventory::ItemPtr item;

    std::string Name() const override { return name; }
    inventory::ItemPtr Item() const override { return item; }
    void Describe(engine::Fields& f) { f("Name", name)("m_item", item); }
};

struct RemoteTokenRewardCard : account::IRewardCard {
    static constexpr const char* k_itemType = "Token";
    std::string name;
    Shard tokenShards;

    std::string Name() const override { return name; }
    inventory::ItemPtr Item() const override { return std::make_shared<Shard>(tokenShards); }
    void Describe(engine::Fields& f) { f("Name", name)("TokenShards", tokenShards); }
};

template <class Card>
void TryReadCard(const engine::Value& type, const engine::Value& data, engine::DataReader& reader, account::RewardCards& cards) {
    if (type != engine::Value(Card::k_itemType)) return;
    const auto card = std::make_shared<Card>();
    engine::DataForm<Card>::Read(*card, data, reader);
    if (card->Item()) cards.Add(card);
}

template <class Card>
void TryWriteCard(const account::IRewardCard& card, engine::FieldStyle style, engine::Value::Array& cards) {
    const auto* const own = dynamic_cast<const Card*>(&card);
    if (own) cards.push_back(engine::Value::Object{{"ItemType", Card::k_itemType}, {"Data", engine::DataForm<Card>::Write(*own, style)}});
}

}  // namespace

}  // namespace events

template <>
struct engine::DataForm<events::RemoteRewardCards> {
    static void Read(events::RemoteRewardCards& target, const Value& from, DataReader& reader) {
        target = {};
        if (from.IsNull()) return;
        for (const Value& card : from.AsArray()) {
            const Value* const type = card.Find("ItemType");
            const Value* const data = card.Find("Data");
            if (!type) throw DataError("Missing required reward card property 'ItemType'.");
            if (!data) throw DataError("Missing required reward card property 'Data'.");
            events::TryReadCard<events::RemoteRewardCard>(*type, *data, reader, target.cards);
            events::TryReadCard<events::RemoteTokenRewardCard>(*type, *data, reader, target.cards);
        }
    }
    static Value Write(const events::RemoteRewardCards& source, FieldStyle style) {
        Value::Array cards;
        for (const auto& card : source.cards) {
            events::TryWriteCard<events::RemoteRewardCard>(*card, style, cards);
            events::TryWriteCard<events::RemoteTokenRewardCard>(*card, style, cards);
        }
        return cards;
    }
};

namespace events {

void RewardCardCollection::Describe(engine::Fields& f) { f("ConstantCards", m_constantCards)("Name", m_name); }

engine::List<const account::IRewardCardCollection*> RewardCardPack::TokenPacks() const {
    engine::List<const IRewardCardCollection*> packs;
    for (const RewardCardCollection& pack : m_tokenPacks) packs.Add(&pack);
    return packs;
}

void RewardCardPack::Describe(engine::Fields& f) {
    f("ConstantCards", m_constantCards)("m_tokenPacks", m_tokenPacks)("Name", m_name)("UniqueTokenCount", m_uniqueTokenCount);
}

void EventRewardCardPackPayload::Describe(engine::Fields& f) { f("Packs", Packs); }

std::optional<EventRewardCardPackPayload> EventRewardCardPackPayload::TryGetRewardCardPackPayload(const Event& event) {
    try {
        auto payload = event.CustomPayloadTo<EventRewardCardPackPayload>();
        if (!payload.Packs.empty()) return payload;
    } catch (const engine::DataError& error) {
        foundation::LogUtils::ErrorLog(
            "Unable To Parse Event Reward Card Payload: \n" + engine::WriteJson(event.CustomPayload()) + "\n e: " + error.what(), true);
        event.ReportSlip("custom-payload: " + std::string(error.what()));
    }
    return std::nullopt;
}

RewardCardDeckEventModule::RewardCardDeckEventModule(const EventRewardCardPackPayload& payload) {
    for (const RewardCardPack& pack : payload.Packs) {
        if (m_packs.TryAdd(pack.Name(), std::make_shared<RewardCardPack>(pack))) continue;
        foundation::LogUtils::WarningLog("Pack " + pack.Name() + " already exists in module!");
    }
}

}  // namespace events
