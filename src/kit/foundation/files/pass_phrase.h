#pragma once

#include <string>

namespace foundation {

// The phrase that encrypts the player's files. It is a setting of the build, FILE_PASS_PHRASE: all builds that read each other's files
// share it.
std::string BuildPassPhrase();

}  // namespace foundation
