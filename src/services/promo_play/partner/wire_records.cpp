#include "services/promo_play/partner/wire_records.h"

#include "engine/data/fields.h"
#include "kit/foundation/records/lenient_list.h"
#include "services/inventory/store/receipts.h"
#include "services/promo_play/zendry_service_utilities.h"

namespace promo_play {

static constexpr int k_perEntry = ZendryConstants::tokenAdjustmentFactor;

std::optional<AndroidApprovalRequest> AndroidApprovalRequest::TryCreateFromReceiptBody(std::string_view receiptBody) {
    const std::optional<inventory::ReceiptGoogle> receipt = inventory::ReceiptGoogle::Read(receiptBody);
    if (!receipt || receipt->Payload.json.purchaseToken.empty()) return std::nullopt;
    const inventory::GooglePayloadJson& purchase = receipt->Payload.json;
    return AndroidApprovalRequest{purchase.purchaseToken, purchase.productId, purchase.packageName};
}

PromotionalPlayBaseInfo PromotionalPlayInfo::ToBaseInfo() const {
    PromotionalPlayBaseInfo info{
        .EventId = eventId,
        .StartTime = startTime,
        .AmoeCutoffTime = endTime,
        .GraceStartTime = tokenLiveEndTime,
        .EndTime = redeemRewardEndTime,
        .PreEventStartTime =
            ZendryServiceUtilities::TrySubtractISO8601DurationFromDateTime(preEventVisibilityDuration, startTime).value_or(startTime),
        .PromotionalBundles = promotionalBundles,
        .PrizePoolAmount = prizePool.amount,
        .PrizePoolCurrencyCode = prizePool.currencyCode,
        .RequiredDocuments = requiredDocuments,
    };
    for (PromotionalBundle& bundle : info.PromotionalBundles) {
        for (Grant& grant : bundle.grants) grant.amount /= k_perEntry;
    }
    for (const CollectionsInfoResponse& collection : collectionsConfigurations) {
        info.CollectionsConfigurations.Add({collection.categoryItemsIds, collection.name, collection.reward.ToRewardInfo()});
    }
    return info;
}

EventRedeemableSets PromotionalPlayState::ToRedeemableSets() const {
    if (!collections) return {};
    EventRedeemableSets sets{eventDetails.eventId};
    for (const CollectionData& collection : *collections) {
        CollectionSetItemBalances balances{collection.name};
        for (const CategoryItem& item : collection.categoryItems) balances.SetItemBalances.Set(item.categoryItemType, item.amount);
        sets.Sets.Add({collection.name, balances, collection.reward.id, collection.isRedeemable, collection.reward.ToRewardInfo()});
    }
    return sets;
}

PromotionalPlayEvent PromotionalPlayState::ToEvent(const PromotionalPlayInfo& info, engine::DateTime now) const {
    return {info.ToBaseInfo(), eventDetails.entryFeeAmount / k_perEntry, ToRedeemableSets(), Balance(), balanceTokenType, now};
}

AMOEState ZendryAmoeState::ToAMOEState() const {
    const auto requests = [this](int amount) { return grants > 0 ? amount / grants : 0; };
    return {eventId, tokenType, requests(grantedTotal), requests(limit), grants / k_perEntry, tumblingWindow};
}

EventCardState GameResponse::ToCardState(const std::string& eventId) const {
    constexpr int k_slots = EventCardConfig::k_zendrySpecifiedSlots;
    EventCardConfig config{eventId, k_slots, k_slots, EventCardConfig::k_zendrySpecifiedRequiredMatches};
    for (const PlayItem& item : possibleWins) config.PossibleRevealables.Add(item.ToPlayReward());
    engine::OrderedMap<int, PlayReward> revealed;
    for (const Scratch& slot : scratched) revealed.Set(slot.position, slot.item.ToPlayReward());
    return EventCardState(config, revealed);
}

bool GameStatePlay::HasEndedAt(int position) const {
    return roundCompleted && gameResponse && !gameResponse->scratched.empty() && gameResponse->scratched.back().position == position;
}

ScratchResult GameStatePlay::ToScratchResult(const std::string& eventId) const {
    const EventCardState card = gameResponse.value().ToCardState(eventId);
    if (!roundCompleted) return {ScratchResultType::Success, card};
    if (!gameResponse->wonItem) return {ScratchResultType::NoReward, card};
    return {ScratchResultType::Reward, card, gameResponse->wonItem->ToPlayReward()};
}

void AmoeRequest::Describe(engine::Fields& f) { f("entryMethod", entryMethod); }
void DocumentsApprovalRequest::Describe(engine::Fields& f) { f("documents", documents); }
void EmailUpdateRequest::Describe(engine::Fields& f) { f("email", email); }
void IosApprovalRequest::Describe(engine::Fields& f) { f("jwsTransaction", jwsTransaction); }

void AndroidApprovalRequest::Describe(engine::Fields& f) {
    f("purchaseToken", purchaseToken)("productId", productId)("packageName", packageName);
}

void ApprovalResponse::Describe(engine::Fields& f) { f("status", status, engine::FieldStyle::ByName); }
void RewardResponse::Describe(engine::Fields& f) {
    f("id", id)("amount", amount)("currencyCode", currencyCode)("rewardTypes", rewardTypes);
}
void CollectionsInfoResponse::Describe(engine::Fields& f) { f("categoryItemsIds", categoryItemsIds)("name", name)("reward", reward); }
void PrizePoolConfig::Describe(engine::Fields& f) { f("amount", amount)("currencyCode", currencyCode); }

void PromotionalPlayInfo::Describe(engine::Fields& f) {
    f("eventId", eventId)("eventName", eventName)("startTime", startTime)("endTime", endTime)("tokenLiveEndTime", tokenLiveEndTime);
    f("redeemRewardEndTime", redeemRewardEndTime)("preEventVisibilityDuration", preEventVisibilityDuration);
    f("promotionalBundles", promotionalBundles, foundation::LenientList(promotionalBundles));
    f("prizePool", prizePool)("requiredDocuments", requiredDocuments);
    f("collectionsConfigurations", collectionsConfigurations, foundation::LenientList(collectionsConfigurations));
}

void EventDetails::Describe(engine::Fields& f) {
    f("gameInstanceId", gameInstanceId)("eventId", eventId)("eventName", eventName)("startTime", startTime)("endTime", endTime);
    f("preEventStartTime", preEventStartTime)("preEventVisibilityDuration", preEventVisibilityDuration);
    f("entryFeeAmount", entryFeeAmount)("entryFeeTokenType", entryFeeTokenType);
}

void CategoryItem::Describe(engine::Fields& f) {
    f("categoryItemId", categoryItemId)("categoryItemType", categoryItemType)("amount", amount);
}

void CollectionData::Describe(engine::Fields& f) {
    f("name", name)("categoryItems", categoryItems)("reward", reward)("isRedeemable", isRedeemable);
}

void Game::Describe(engine::Fields& f) { f("url", url)("token", token); }

void PromotionalPlayState::Describe(engine::Fields& f) {
    f("balanceAmount", balanceAmount)("balanceTokenType", balanceTokenType)("eventDetails", eventDetails);
    f("collections", collections, foundation::LenientList(collections));
    f("game", game)("notifications", notifications);
}

void ZendryAmoeState::Describe(engine::Fields& f) {
    f("eventId", eventId)("tokenType", tokenType)("grants", grants)("grantedTotal", grantedTotal)("limit", limit);
    f("tumblingWindow", tumblingWindow);
}

void GameInitRequest::Describe(engine::Fields& f) { f("gameInstanceId", gameInstanceId); }
void GameStartRequest::Describe(engine::Fields& f) { f("gameInstanceId", gameInstanceId)("gameRequest", gameRequest); }
void GameRequest::Describe(engine::Fields& f) { f("scratchPosition", scratchPosition); }
void GamePlayRequest::Describe(engine::Fields& f) { f("gameInstanceId", gameInstanceId)("gameRequest", gameRequest)("roundId", roundId); }
void PlayItem::Describe(engine::Fields& f) { f("id", id)("type", type)("amount", amount); }
void Scratch::Describe(engine::Fields& f) { f("item", item)("position", position); }

void GameResponse::Describe(engine::Fields& f) {
    f("scratched", scratched)("possibleWins", possibleWins)("wonItem", wonItem)("isError", isError)("message", message);
}

void GameState::Describe(engine::Fields& f) { f("gameResponse", gameResponse)("balance", balance); }

void GameStateInit::Describe(engine::Fields& f) {
    GameState::Describe(f);
    f("currentRoundId", currentRoundId)("lastPlayIndex", lastPlayIndex);
}

void GameStatePlay::Describe(engine::Fields& f) {
    GameState::Describe(f);
    f("roundId", roundId)("playIndex", playIndex)("lastPlayIndex", lastPlayIndex)("roundCompleted", roundCompleted);
}

}  // namespace promo_play
