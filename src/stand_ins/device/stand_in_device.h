#pragma once

#include "stand_ins/device/test_sheets.h"

namespace stand_ins {

// What stands in for one phone's services. Each is a member here, behind its interface on the services/ floor, and reaches
// the game through the outside world.
class StandInDevice {
public:
    explicit StandInDevice(engine::Engine& engine) : sheets(engine) {}

    TestSheets sheets;
};

}  // namespace stand_ins
