#pragma once

#include <string>

namespace sounds {

// Each function writes its recordings into the folder. Effects and music fit together at any moment: effects have the notes C, D,
// E, G and A, and the music is in C, G or F major or in A minor.
void MakeEffects(const std::string& folder);
void MakeMusic(const std::string& folder);

}  // namespace sounds
