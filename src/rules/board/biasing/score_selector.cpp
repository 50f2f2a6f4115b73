#include "rules/board/biasing/score_selector.h"

#include <cmath>

namespace board {

std::optional<int> BiasingScoreSelector::SelectBestScore(std::span<const BiasingScore> scores) const {
    engine::List<BiasingScoreCategory> seen;
    engine::List<int> leaders;
    float highest = BiasingScore::k_avoid;
    for (const BiasingScore& score : scores) {
        if (seen.Contains(score.Category)) continue;
        seen.Add(score.Category);
        std::optional<int> best = FindClosest(scores, score.Category, Side::Short);
        if (!best) best = FindClosest(scores, score.Category, Side::Beyond);
        if (!best) continue;

        const float value = scores[*best].Value;
        if (value > highest) {
            leaders = {*best};
            highest = value;
        } else if (std::abs(value - highest) < k_epsilon) {
            leaders.Add(*best);
        }
    }
    return leaders.empty() ? std::nullopt : std::optional(m_randomProvider.Choose(leaders));
}

// The n-th of a run of ties takes over with a chance of 1 in n, which gives them all the same chance in one pass.
std::optional<int> BiasingScoreSelector::FindClosest(std::span<const BiasingScore> scores, BiasingScoreCategory category, Side side) const {
    std::optional<int> best;
    float closest = BiasingScore::k_force;
    int ties = 0;
    for (int place = 0; place < std::ssize(scores); ++place) {
        const float value = scores[place].Value;
        if (scores[place].Category != category || !(side == Side::Short ? value >= 0 : value < 0)) continue;
        const float distance = std::abs(value);
        if (distance < closest - k_epsilon) {
            best = place;
            closest = distance;
            ties = 1;
        } else if (std::abs(distance - closest) < k_epsilon && m_randomProvider.Range(0, ++ties) == 0) {
            best = place;
        }
    }
    return best;
}

}  // namespace board
