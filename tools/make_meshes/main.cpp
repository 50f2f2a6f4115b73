// Makes the meshes of the board, the tokens and the cities:  build/release/bin/make_meshes assets
#include <iostream>

#include "workshop.h"

int main(int count, char** words) {
    using namespace meshes;
    if (count != 2) {
        std::cerr << "usage: make_meshes ASSET_FOLDER\n";
        return 2;
    }
    const Output shared(words[1], "WORLD/MESHES");
    MakeBoard(shared);
    MakeThrows(shared);
    MakeTokens(shared);
    MakeVehicles(shared);
    return 0;
}
