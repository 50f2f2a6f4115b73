// Makes the game's sounds and music:  build/release/bin/make_sounds assets/Audio/Clips
#include <filesystem>
#include <iostream>

#include "sounds.h"

int main(int count, char** texts) {
    if (count != 2) {
        std::cerr << "Name the folder for the sounds.\n";
        return 2;
    }
    const std::string folder = texts[1] + std::string("/");
    std::filesystem::create_directories(folder);
    sounds::MakeEffects(folder);
    sounds::MakeMusic(folder);
    return 0;
}
