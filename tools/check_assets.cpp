#include <iostream>

#include "engine/app/engine.h"
#include "engine/assets/check.h"

// Loads all assets of the game, or of the folder given, and prints what is wrong with them. Exit code 1 if anything is.
int main(int count, char** arguments) {
    engine::Engine engine({.assetFolder = count > 1 ? arguments[1] : "", .isOffscreen = true, .isSilent = true});
    const std::size_t problems = engine::CheckAssets(engine).size();
    std::cout << (problems == 0 ? "All assets are sound" : "Files with problems: " + std::to_string(problems)) << std::endl;
    return problems == 0 ? 0 : 1;
}
