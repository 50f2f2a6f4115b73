#pragma once

#include "game/events/debug/event_debug_page.h"

// The pages that report on all events of their kind at once.
namespace events {

class BoardCollectionEvent;
class DynamicOfferEvent;
class ThemingEvent;

// The page's rows and buttons are about the earliest board collection.
class BoardCollectionEventDebugPage : public EventDebugPage {
public:
    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

    // Marks rewards as claimed and gives nothing of what they hold.
    void MarkClaimableRewardsAsClaimed();
    void UnclaimAllRewards();

protected:
    void OnProgressMade() override;

private:
    engine::Ref<BoardCollectionEvent> m_boardCollectionEvent;
};

// The page's row is about the earliest reward track.
class RewardTrackEventDebugPage : public EventDebugPage {
public:
    void OnPageOpened() override;
};

// Says which sale each event dresses.
class DynamicOfferEventDebugPage : public EventDebugPage {
public:
    void OnPageOpened() override;

private:
    static std::string GetAdditionalData(const DynamicOfferEvent& event);
};

// Says which pictures and texts each event brings for the shop.
class ThemingEventDebugPage : public EventDebugPage {
public:
    void OnPageOpened() override;

private:
    static std::string GetAdditionalData(const ThemingEvent& event);
};

}  // namespace events
