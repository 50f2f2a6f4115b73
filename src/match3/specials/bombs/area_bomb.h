#pragma once

#include "match3/specials/pieces/special_fsm.h"

namespace match3 {

// What an area bomb does to the game while it charges.
enum class AreaBombCharging { Quiet, StopsAndDarkensTheGame };

// Blasts the square around its cell, ring by ring. The blast begins a frame after the charging has ended.
class EntitySpecialAreaBombFSM : public EntitySpecialFSM {
public:
    EntitySpecialAreaBombFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification,
                             DestroyMergingEntities destroyMergingEntities, AreaBombCharging charging);

private:
    void EnterActivating() override;
    Result UpdateActivating() override;
    void EnterActivated() override;
    Result UpdateActivated() override;

    Number BlastDuration() const;
    void DarkenTheGame();

    AreaBombCharging m_charging;
};

}  // namespace match3
