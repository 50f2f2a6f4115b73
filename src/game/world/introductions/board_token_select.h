#pragma once

#include "game/framework/world_flow_bases.h"
#include "rules/account/game_account_provider.h"

namespace world {

class BoardTokenSelectionView;

// Makes the token that has flown from the wheel to the board the player's own.
class BoardTokenSelectionService : public engine::Living, public framework::IService {
public:
    BoardTokenSelectionService(BoardTokenSelectionView& view, account::GameAccountProvider& gameAccountService,
                               framework::GameMessageService& gameMessageService);

    BoardTokenSelectionView& View() const { return m_view; }
    void RequestPresent() const;

    // Listeners hear the token's key, when the account has it.
    engine::Listeners<const std::string&> BoardTokenChangedEvent;

private:
    void OnBoardTokenDispatched(const std::string& tokenKey);

    BoardTokenSelectionView& m_view;
    account::GameAccountProvider& m_gameAccountService;
    framework::GameMessageService& m_gameMessageService;
};

// Lets a player without a token choose one. By the time the token stands on the board, this state has left.
class FSBoardTokenSelect : public framework::Screen<FSWorldBase, class FMBoardTokenSelect> {
public:
    static constexpr const char* k_ceremonyKey = "BoardTokenSelect";

    using Screen::Screen;

protected:
    void StateEntry_Active() override;
    void StateUpdate_Active() override;

private:
    void OnBoardTokenSelected(const std::string& tokenKey);

    bool m_tokenSelected = false;
};

// The words above the wheel.
class FMBoardTokenSelect : public FMWorldBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

}  // namespace world
