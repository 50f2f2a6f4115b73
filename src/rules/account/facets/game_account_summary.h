#pragma once

#include <string>
#include <string_view>

#include "engine/base/listeners.h"

namespace board {
class IBoardInfoService;
class IPropertyInfo;
}  // namespace board

namespace account {

class GameAccount;
enum class AddPropertyResultEnum;

// How far an account has come, in words, for a player who has to choose between two of them.
class GameAccountSummary : public engine::Living {
public:
    GameAccountSummary(GameAccount& account, board::IBoardInfoService& boardInfoService);

    // Updates the summary of the board, which also follows each new deed by itself. False when the board's data isn't there.
    bool TryUpdateBoardSummary();
    // Values that are brought up to date before each save.
    void UpdateLevelSummary();
    void UpdateMoneySummary();

    // The texts are empty before their first update.
    std::string GetBoardSummary() const;
    std::string GetLevelSummary() const;
    std::string GetMoneySummary() const;

private:
    void OnPropertyAdded(const board::IPropertyInfo&, AddPropertyResultEnum, std::string_view) { TryUpdateBoardSummary(); }

    GameAccount& m_gameAccount;
    board::IBoardInfoService& m_boardInfoService;
};

}  // namespace account
