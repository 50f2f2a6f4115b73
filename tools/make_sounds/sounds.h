#pragma once

#include <string>

namespace sounds {

// Each writes its recordings into the folder. Whatever sounds in one go fits together: effects have the notes C, D, E, G and A,
// and the music is in C, G or F major or in A minor.
void MakeEffects(const std::string& folder);
void MakeMusic(const std::string& folder);

}  // namespace sounds
