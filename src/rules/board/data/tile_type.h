#pragma once

namespace board {

// What happens on a tile. Saved data and the biasing know the members by name and number.
enum class TileTypeEnum { Property, Chance, TreasureCrate, Go, Jail, JustVisiting, Utility, Railway, FreeParking, Tax };

}  // namespace board
