#pragma once

#include "game/events/debug/event_debug_page.h"

// The pages that report on all events of their kind at once.
namespace events {

class BoardCollectionEvent;
class DynamicOfferEvent;
class ThemingEvent;

// Reports on the board collections. The page's rows and buttons change the earliest one.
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

// Reports on the reward tracks. The page's row changes the earliest one.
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
