#pragma once

#include <string>

namespace foundation {

// Encrypts the player's files. A setting of the build, FILE_PASS_PHRASE: all builds that read each other's files share it.
std::string BuildPassPhrase();

}  // namespace foundation
