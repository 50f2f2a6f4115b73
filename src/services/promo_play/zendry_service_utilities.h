#pragma once

namespace backend {
class HttpRequestBuilder;
}

namespace foundation {
class BuildData;
}

namespace promo_play {

// What all of the partner's clients share.
struct ZendryServiceUtilities {
    // Every request tells the app's version and its store.
    static void AddBuildDataHeaders(backend::HttpRequestBuilder& request, const foundation::BuildData& build);
};

}  // namespace promo_play
