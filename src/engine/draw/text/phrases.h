#pragma once

#include <string>
#include <utility>
#include <vector>

namespace engine {

// Finds the parts of a text that its readers want to see on one line although the rules of writing would let it break anywhere: words of
// Korean, of Japanese a word with what hangs on to it, and of Chinese the last two letters, so that none is left over for a line of its
// own. Each goes from byte to byte; other languages have none.
std::vector<std::pair<std::size_t, std::size_t>> FindPhrases(const std::string& text);

}  // namespace engine
