#pragma once

#include <functional>

#include "game/world_ui/menus/menu_bases.h"

namespace world_ui {

class FMRateUsPopup : public FMMenuPopup {};

// Asks whether the player likes the game. The popup leaves by itself, except after a "no": that handler says what takes its place.
class FSRateUsPopup : public framework::Screen<FSMenu, FMRateUsPopup> {
public:
    static constexpr const char* k_timesSeenGameAccountKey = "RateUs_TimesSeen";
    using Handler = std::function<void(framework::FlowStack&)>;

    FSRateUsPopup(world::WorldSceneServices& services, Handler onAccepted, Handler onDeclined, Handler onClosed)
        : Screen(services), m_onAccepted(std::move(onAccepted)), m_onDeclined(std::move(onDeclined)), m_onClosed(std::move(onClosed)) {}

protected:
    void StateEntry_Active() override;
    bool Handle(const std::string& text, const IFlowMessage&) override;

private:
    void Signal(const char* pressedContext) const;

    const Handler m_onAccepted, m_onDeclined, m_onClosed;
    int m_timesSeen = 0;
};

class FMFeedBackPopup : public FMMenuPopup {};

// Offers the help desk to a player who doesn't like the game. Each answer closes the popup before its handler is called.
class FSFeedBackPopup : public framework::Screen<FSMenu, FMFeedBackPopup> {
public:
    using Handler = std::function<void()>;

    FSFeedBackPopup(world::WorldSceneServices& services, Handler onLater, Handler onContactUs, Handler onClose)
        : Screen(services), m_onLater(std::move(onLater)), m_onContactUs(std::move(onContactUs)), m_onClose(std::move(onClose)) {}

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "player_choice_indirect"; }
    bool Handle(const std::string& text, const IFlowMessage&) override;

private:
    bool Leave(const Handler& handler);

    const Handler m_onLater, m_onContactUs, m_onClose;
};

}  // namespace world_ui
