#pragma once

#include "game/compliance/player_data_deletion_service.h"
#include "game/world_ui/menus/menu_bases.h"

namespace world_ui {

class FMDeleteDataWarningPopup : public FMMenuPopup {};

// Asks whether the player really wants all their data deleted.
class FSDeleteDataWarningPopup : public framework::Screen<framework::Closable<FSMenu>, FMDeleteDataWarningPopup> {
public:
    using Screen::Screen;

protected:
    bool Handle(const std::string& text, const IFlowMessage&) override;
};

class FMDeleteDataRequestPopup : public FMMenuPopup {
public:
    enum class State { InProgress, Failed, TokenExpired };

    SceneObjects InProgressGraphics, FailedGraphics, TokenExpiredGraphics;
    int MinimumDisplayTime = 3;  // seconds

    void SetupView(State state) const;

    void Describe(engine::Fields& f) override;
};

// Begins the deletion or goes on with it, and tells when it has failed. After a success the scene that wipes the device follows,
// also when the popup has been closed meanwhile.
class FSDeleteDataRequestPopup : public framework::Screen<FSMenu, FMDeleteDataRequestPopup> {
public:
    using Screen::Screen;

protected:
    void StateEntry_Attaching() override;
    void StateFirstEntry_Active() override;
    bool Handle(const std::string& text, const IFlowMessage&) override;

private:
    using Result = compliance::PlayerDataDeletionService::DataDeletionResult;

    void OnDataDeletionCompleted(Result result);
    engine::Task<> Conclude(Result result);

    std::optional<engine::Task<>> m_minimumDisplay;
    bool m_isClosed = false;
};

class FMOfflineDeletionInfoPopup : public FMMenuPopup {};

// Tells a player whom the backend has deleted while they were away. The only way on is to wipe the device.
class FSOfflineDeletionInfoPopup : public framework::Screen<FSMenu, FMOfflineDeletionInfoPopup> {
public:
    using Screen::Screen;

protected:
    bool Handle(const std::string& text, const IFlowMessage&) override;
};

}  // namespace world_ui
