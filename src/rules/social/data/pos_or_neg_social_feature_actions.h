#pragma once

namespace social {

// What a card does to another player: takes something, or gives something to both.
enum class PosOrNegSocialFeatureActions { None, Negative, Positive };

}  // namespace social
