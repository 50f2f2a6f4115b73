// Makes the game's sounds and music:  build/release/bin/make_sounds assets/Audio/Clips
#include <filesystem>
#include <iostream>

#include "sounds.h"

// Creates the folder if needed and writes the effects, then the music, into it; a wrong argument
// count or a leading dash prints the usage and returns 2.
int main(int count, char** texts) {
    if (count != 2 || texts[1][0] == '-') {
        std::cerr << "make_sounds assets/Audio/Clips    makes the game's sounds and music in this folder anew\n";
        return 2;
    }
    const std::string folder = texts[1] + std::string("/");
    std::filesystem::create_directories(folder);
    sounds::MakeEffects(folder);
    sounds::MakeMusic(folder);
    return 0;
}
