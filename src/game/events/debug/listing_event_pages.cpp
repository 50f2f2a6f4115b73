/*
 * Reports on several kinds of events in the debug menu, gathering the text through the base page's
 * SetupAll when a page is opened. The board collection and reward track pages also hand their
 * earliest event to SetupProgress, so that its progress can be changed. The dynamic offer and
 * theming pages instead pass a function that turns one event into extra lines of text. The board
 * collection page keeps its earliest event, since its buttons and its progress handler work on it
 * later.
 */
#include "game/events/debug/listing_event_pages.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/events/board_collection/board_collection_event.h"
#include "game/events/offers/dynamic_offer_event.h"
#include "game/events/reward_track/reward_track_event.h"

namespace events {

namespace {

const engine::Registered<BoardCollectionEventDebugPage> s_boardCollectionPage;
const engine::Registered<RewardTrackEventDebugPage> s_rewardTrackPage;
const engine::Registered<DynamicOfferEventDebugPage> s_dynamicOfferPage;
const engine::Registered<ThemingEventDebugPage> s_themingPage;

}  // namespace

void BoardCollectionEventDebugPage::Describe(engine::Fields& f) {
    EventDebugPage::Describe(f);
    f("MarkClaimableRewardsAsClaimed", &BoardCollectionEventDebugPage::MarkClaimableRewardsAsClaimed);
    f("UnclaimAllRewards", &BoardCollectionEventDebugPage::UnclaimAllRewards);
}

void BoardCollectionEventDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    SetupAll<BoardCollectionEvent>();
    m_boardCollectionEvent = GetEarliestEvent<BoardCollectionEvent>();
    SetupProgress(m_boardCollectionEvent);
}

void BoardCollectionEventDebugPage::OnProgressMade() {
    // Listeners of the event hear of the change before the base page does its own part.
    m_boardCollectionEvent->InvokeOnProgressMade();
    EventDebugPage::OnProgressMade();
}

void BoardCollectionEventDebugPage::MarkClaimableRewardsAsClaimed() {
    // There is no test here for whether a reward has been reached; that is left to Claim. The
    // event is notified once, after the whole loop.
    for (const RewardPtr& reward : m_boardCollectionEvent->ProgressRewardsModule().GetAllRewards()) reward->Claim();
    m_boardCollectionEvent->NotifyRewardsClaimed();
    Tell("What could be claimed is marked as claimed.");
}

void BoardCollectionEventDebugPage::UnclaimAllRewards() {
    // This must stay a reference, so that the removals reach the saved data itself. Ids are taken
    // out one by one: a claimed id that is not among these progress rewards stays.
    auto& claimed = m_boardCollectionEvent->GetSavedDataOfType<SavedDataRewards>().Claimed;
    for (const RewardPtr& reward : m_boardCollectionEvent->ProgressRewardsModule().GetAllRewards()) claimed.Remove(reward->Id);
    m_boardCollectionEvent->GetSavedDataOfType<SavedDataNotificationInbox>().ConsumedNotifications.Remove(CollectableItem());
    Tell("No reward is claimed any more.");
}

void RewardTrackEventDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    SetupAll<RewardTrackEvent>();
    SetupProgress(GetEarliestEvent<RewardTrackEvent>());
}

void DynamicOfferEventDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    SetupAll(&GetAdditionalData);
}

// Pictures come from the event's files and have no names of their own, so this gives their ids.
std::string DynamicOfferEventDebugPage::GetAdditionalData(const DynamicOfferEvent& event) {
    // Either line may be absent. An event with neither a sale nor a token picture gives an empty
    // text.
    std::string text;
    if (const auto saleId = event.SaleId()) text += "SaleId: " + *saleId + "\n";
    if (event.TryGetImage(IDynamicOfferEvent::Picture::Token))
        text +=
            fmt::format("TokenImage: `{}`\n", event.TryGetFirstComponentByType<DynamicOfferEventComponentView>()->IdOf("tokenImageRel"));
    return text;
}

void ThemingEventDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    SetupAll(&GetAdditionalData);
}

std::string ThemingEventDebugPage::GetAdditionalData(const ThemingEvent& event) {
    std::string text;
    for (const char* key : {"shopBackgroundDecalImageRel", "shopBannerDecalImageRel", "shopTitleDecalImageRel"}) {
        // The picture's id is printed under the key it was asked for, and keys without a picture
        // leave no line.
        if (event.TryGetImage(key))
            text += fmt::format("{}: `{}`\n", key, event.TryGetFirstComponentByType<ThemingEventComponentView>()->IdOf(key));
    }
    if (const auto title = event.TryGetText("salesPopupTitleTextRel")) text += fmt::format("SalesPopupTitleText: `{}`\n", *title);
    return text;
}

}  // namespace events
