#pragma once

#include <limits>

#include "rules/board/biasing/snapshots.h"

namespace engine {
class Fields;
}

// What the board's backend answers.
namespace board {

// The share of a goal that would still be missing after an outcome: 0 is on target, below 0 beyond it.
struct BiasingScore {
    static constexpr float k_avoid = std::numeric_limits<float>::lowest();
    static constexpr float k_force = std::numeric_limits<float>::max();

    BiasingScoreCategory Category = BiasingScoreCategory::None;
    float Value = 0;

    std::string ToString() const;
    friend bool operator==(const BiasingScore&, const BiasingScore&) = default;
};

template <class Key>
using Scores = engine::OrderedMap<Key, BiasingScore>;

struct DiceRollResult {
    engine::List<int> Roll;  // the faces
    int Total = 0;
    bool IsMeantAsDouble = false;  // counts only while the roll has no faces

    bool IsDouble() const { return Roll.empty() ? IsMeantAsDouble : Roll.size() == 2 && Roll[0] == Roll[1]; }
    void Describe(engine::Fields& f);
};

struct CardBiasingResult {
    std::string SelectedCardId;
    Scores<std::string> CardScores;  // empty when the card was drawn by weight

    void Describe(engine::Fields& f);
};

struct SpinnerBiasingResult {
    std::string PropertyId;

    void Describe(engine::Fields& f);
};

}  // namespace board
