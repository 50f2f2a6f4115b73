// Makes the meshes of the board, the tokens and the cities:  build/release/bin/make_meshes assets
#include <iostream>

#include "theme.h"
#include "workshop.h"

int main(int count, char** words) {
    using namespace meshes;
    if (count != 2 || words[1][0] == '-') {
        std::cerr << "make_meshes assets    makes the board's, the cities' and the tokens' meshes in this folder anew\n";
        return 2;
    }
    const Output shared(words[1], "WORLD/MESHES");
    MakeBoard(shared);
    MakeThrows(shared);
    MakeTokens(shared);
    MakeVehicles(shared);
    MakeOrnaments(shared);
    for (const Theme& theme : Themes()) {
        const Output own(words[1], "WORLD/THEMES/" + theme.name + "/MESHES");
        MakeBuildings(own, theme);
        MakeProps(own, theme);
        MakeLandscape(own, theme);
    }
    return 0;
}
