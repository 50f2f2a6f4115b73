#include "services/dlc/manifests/dlc_file_flags.h"

namespace dlc {

namespace {

// Returns the words for the flags that are set. `words` has one for each bit, from the lowest on.
template <class Flags>
std::vector<std::string> WordsOfFlags(Flags flags, std::initializer_list<const char*> words) {
    if (flags == Flags::All) return {"any"};
    std::vector<std::string> set;
    auto bits = static_cast<unsigned>(flags);
    for (const char* word : words) {
        if (bits & 1) set.emplace_back(word);
        bits >>= 1;
    }
    return set;
}

}  // namespace

std::vector<std::string> DLCFileFlags::LanguageFlagsToStrings(DLCLanguage flags) {
    return WordsOfFlags(flags, {"en", "fr", "it", "de", "es", "es-419", "pt-BR", "ru", "ko", "ja", "zh_Hans", "zh_Hant"});
}

std::vector<std::string> DLCFileFlags::PlatformFlagsToStrings(DLCPlatform flags) {
    return WordsOfFlags(flags, {"ios", "android", "windows", "macosx", "webgl"});
}

std::vector<std::string> DLCFileFlags::QualityLevelFlagsToStrings(DLCQualityLevel flags) {
    return WordsOfFlags(flags, {"low", "medium", "high"});
}

}  // namespace dlc
