#pragma once

#include <limits>

#include "rules/board/biasing/snapshots.h"

namespace engine {
class Fields;
}

// The results that the board's backend returns: scores, dice rolls and drawn cards.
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
    engine::List<int> Roll;  // the number on each die
    int Total = 0;
    bool IsMeantAsDouble = false;  // counts only while Roll is empty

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
