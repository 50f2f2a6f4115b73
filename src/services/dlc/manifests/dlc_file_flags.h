#pragma once

#include <string>
#include <vector>

#include "services/dlc/dlc_enums.h"

namespace dlc {

// The backend's words for the flags that are set, the lowest first; "any" for all.
struct DLCFileFlags {
    static std::vector<std::string> LanguageFlagsToStrings(DLCLanguage flags);
    static std::vector<std::string> PlatformFlagsToStrings(DLCPlatform flags);
    static std::vector<std::string> QualityLevelFlagsToStrings(DLCQualityLevel flags);
};

}  // namespace dlc
