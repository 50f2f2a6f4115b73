#pragma once

#include "engine/data/value.h"
#include "services/promo_play/event_card.h"
#include "services/promo_play/promotional_play_event.h"

// The bodies of the partner's requests and answers, and what they are in the terms of the contract.
namespace promo_play {

struct ZendryConstants {
    // The partner counts entries in hundredths. Prizes and stickers are whole.
    static constexpr int tokenAdjustmentFactor = 100;
};

struct AmoeRequest {
    std::string entryMethod;
    void Describe(engine::Fields& f);
};

struct DocumentsApprovalRequest {
    engine::List<std::string> documents;
    void Describe(engine::Fields& f);
};

struct EmailUpdateRequest {
    std::string email;
    void Describe(engine::Fields& f);
};

using EmailUpdateResponse = EmailUpdateRequest;
using RedemptionResponse = EmailUpdateRequest;

struct IosApprovalRequest {
    std::string jwsTransaction;
    void Describe(engine::Fields& f);
};

struct AndroidApprovalRequest {
    std::string purchaseToken, productId, packageName;

    // Makes the request from a receipt; none for a text that is no receipt of that store.
    static std::optional<AndroidApprovalRequest> TryCreateFromReceiptBody(std::string_view receiptBody);
    void Describe(engine::Fields& f);
};

enum class ApprovalStatus {
    ERROR,
    PURCHASE_CAN_NOT_BE_VERIFIED,
    PURCHASE_IS_PENDING,
    PURCHASE_IS_CANCELLED,
    INVALID_PURCHASE,
    PURCHASED_BUNDLE_IS_NOT_A_PROMOTIONAL_BUNDLE,
    PROMOTIONAL_PLAY_EVENT_MISSING,
    PROMOTIONAL_PLAY_EVENT_INACTIVE,
    MISSING_ACCOUNT_LINK,
    PURCHASE_LIMITS_EXCEEDED,
    APPROVED,
};

struct ApprovalResponse {
    ApprovalStatus status{};
    void Describe(engine::Fields& f);
};

struct RewardResponse {
    std::string id;
    int amount = 0;
    std::string currencyCode;
    engine::List<std::string> rewardTypes;

    CollectionRewardInfo ToRewardInfo() const { return {id, amount, currencyCode, rewardTypes}; }
    void Describe(engine::Fields& f);
};

struct CollectionsInfoResponse {
    engine::List<std::string> categoryItemsIds;
    std::string name;
    RewardResponse reward;
    void Describe(engine::Fields& f);
};

struct PrizePoolConfig {
    int amount = 0;
    std::string currencyCode;
    void Describe(engine::Fields& f);
};

struct PromotionalPlayInfo {
    std::string eventId, eventName;
    engine::DateTime startTime;
    engine::DateTime endTime;           // from then on no more entries are given
    engine::DateTime tokenLiveEndTime;  // from then on no more cards are played
    engine::DateTime redeemRewardEndTime;
    std::string preEventVisibilityDuration;
    engine::List<PromotionalBundle> promotionalBundles;
    PrizePoolConfig prizePool;
    engine::List<DocumentInfo> requiredDocuments;
    engine::List<CollectionsInfoResponse> collectionsConfigurations;

    PromotionalPlayBaseInfo ToBaseInfo() const;
    void Describe(engine::Fields& f);
};

struct EventDetails {
    std::string gameInstanceId, eventId, eventName;
    engine::DateTime startTime, endTime, preEventStartTime;
    std::string preEventVisibilityDuration;
    int entryFeeAmount = 0;
    std::string entryFeeTokenType;
    void Describe(engine::Fields& f);
};

struct CategoryItem {
    std::string categoryItemId, categoryItemType;  // the game tells items apart by categoryItemType alone
    int amount = 0;
    void Describe(engine::Fields& f);
};

struct CollectionData {
    std::string name;
    engine::List<CategoryItem> categoryItems;
    RewardResponse reward;
    bool isRedeemable = false;
    void Describe(engine::Fields& f);
};

// Where the cards are played. The token must never be shown.
struct Game {
    std::string url, token;
    void Describe(engine::Fields& f);
};

// The answer to entering an event.
struct PromotionalPlayState {
    int balanceAmount = 0;
    std::string balanceTokenType;
    EventDetails eventDetails;
    std::optional<engine::List<CollectionData>> collections;
    std::optional<Game> game;
    engine::List<std::string> notifications;

    int Balance() const { return balanceAmount / ZendryConstants::tokenAdjustmentFactor; }
    EventRedeemableSets ToRedeemableSets() const;
    PromotionalPlayEvent ToEvent(const PromotionalPlayInfo& info, engine::DateTime now) const;
    void Describe(engine::Fields& f);
};

struct ZendryAmoeState {
    std::string eventId, tokenType;
    int grants = 0;  // how much one request grants, in hundredths of an entry
    int grantedTotal = 0, limit = 0;
    TumblingWindow tumblingWindow;

    AMOEState ToAMOEState() const;
    void Describe(engine::Fields& f);
};

struct GameInitRequest {
    std::string gameInstanceId;
    void Describe(engine::Fields& f);
};

struct GameStartRequest {
    std::string gameInstanceId;
    engine::OrderedMap<std::string, engine::Value> gameRequest;
    void Describe(engine::Fields& f);
};

struct GameRequest {
    int scratchPosition = 0;
    void Describe(engine::Fields& f);
};

struct GamePlayRequest {
    std::string gameInstanceId;
    GameRequest gameRequest;
    std::string roundId;
    void Describe(engine::Fields& f);
};

struct PlayItem {
    std::string id, type;
    int amount = 0;

    PlayReward ToPlayReward() const { return {type, id, amount}; }
    void Describe(engine::Fields& f);
};

struct Scratch {
    PlayItem item;
    int position = 0;
    void Describe(engine::Fields& f);
};

struct GameResponse {
    engine::List<Scratch> scratched;  // in the order in which they were scratched
    engine::List<PlayItem> possibleWins;
    std::optional<PlayItem> wonItem;
    bool isError = false;
    std::string message;

    bool IsEmpty() const { return !isError && scratched.empty() && possibleWins.empty() && !wonItem; }
    EventCardState ToCardState(const std::string& eventId) const;
    void Describe(engine::Fields& f);
};

struct GameState {
    std::optional<GameResponse> gameResponse;
    int balance = 0;

    bool ContainsGameResponse() const { return gameResponse && !gameResponse->IsEmpty(); }
    bool ContainsErrorGameResponse() const { return gameResponse && gameResponse->isError; }
    void Describe(engine::Fields& f);
};

struct GameStateInit : GameState {
    std::string currentRoundId;
    int lastPlayIndex = 0;
    void Describe(engine::Fields& f);
};

struct GameStatePlay : GameState {
    std::string roundId;
    int playIndex = 0, lastPlayIndex = 0;
    bool roundCompleted = false;

    // Whether the scratch of that slot has ended the round.
    bool HasEndedAt(int position) const;
    // What the scratch has shown; this needs a game response.
    ScratchResult ToScratchResult(const std::string& eventId) const;
    void Describe(engine::Fields& f);
};

}  // namespace promo_play
