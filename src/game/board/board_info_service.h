#pragma once

#include "game/board/board_info.h"
#include "kit/framework/services/service.h"

namespace board {

// Knows no boards yet.
class BoardInfoService : public framework::IService, public IBoardInfoService {
public:
    const IGlobalBoardSettings& GlobalBoardSettings() const override { return m_globalBoardSettings; }
    engine::Maybe<const IBoardInfo> LoadBoardInfo(int) override { return {}; }
    engine::Maybe<const IBoardInfo> LoadBoardInfo(const std::string&) override { return {}; }

private:
    class Settings : public IGlobalBoardSettings {
    public:
        int HousesRequiredForHotel() const override { return 5; }
    };

    Settings m_globalBoardSettings;
};

}  // namespace board
