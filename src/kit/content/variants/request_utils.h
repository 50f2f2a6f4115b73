#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered.h"
#include "kit/content/packs/pack_utils.h"

namespace content {

// A wish for content: "CORE_UI" for all packs so designated, "@V1_ANDROID_HI_EN_CORE" for one kind of client only.
// With "?" at the end it may match nothing.
struct ContentRequest {
    PermutationSet Permutations;
    DesignationList Designations;
    bool IsSpeculative = false;
};

struct RequestUtils {
    static constexpr char k_fullPackFilterPrefix = '@';
    static constexpr char k_speculativeRequestPrefix = '?';
    static constexpr char k_sublineSeparatorChar = ',';

    // Reads a request; an invalid permutation is reported as an error.
    static std::optional<ContentRequest> ParseContentRequest(std::string_view request);

    // Writes out a template line: one request for each value of its tokens. "LEVEL_{N},CORE" with N = 1, 2 gives
    // LEVEL_1, CORE, LEVEL_2, CORE.
    static std::vector<std::string> GetAllTokenPermutations(std::string_view line,
                                                            const engine::OrderedMap<std::string, std::vector<std::string>>& tokens);
};

}  // namespace content
