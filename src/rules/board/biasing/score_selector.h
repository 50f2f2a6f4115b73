#pragma once

#include <span>

#include "engine/base/random.h"
#include "rules/board/biasing/results.h"

namespace board {

// All chance in the biasing comes from here, so that a test can script it.
class IRandomProvider {
public:
    virtual ~IRandomProvider() = default;
    virtual int Range(int minInclusive, int maxExclusive) = 0;
    // A number from 0 to 1.
    virtual float Value() = 0;

    // One element of a list, which must not be empty.
    template <class List>
    const auto& Choose(const List& from) {
        return from[Range(0, static_cast<int>(from.size()))];
    }
};

class DefaultRandomProvider : public IRandomProvider {
public:
    explicit DefaultRandomProvider(engine::Random& random) : m_random(random) {}

    int Range(int minInclusive, int maxExclusive) override { return m_random.Int(minInclusive, maxExclusive); }
    float Value() override { return m_random.Float(); }

private:
    engine::Random& m_random;
};

// The last step of every biased choice. Within a goal the best outcome is the one that comes closest without passing it, or
// else passes it least; of those it takes the one whose goal the player lags furthest behind. Chance settles ties.
class BiasingScoreSelector {
public:
    static constexpr float k_epsilon = 1e-4f;

    explicit BiasingScoreSelector(IRandomProvider& randomProvider) : m_randomProvider(randomProvider) {}

    // The best score's place in the list; none when no score is a finite number.
    std::optional<int> SelectBestScore(std::span<const BiasingScore> scores) const;

    template <class Key>
    std::optional<std::pair<Key, BiasingScore>> SelectBestScore(const Scores<Key>& entries) const {
        std::vector<BiasingScore> scores;
        for (const auto& entry : entries) scores.push_back(entry.second);
        const auto place = SelectBestScore(scores);
        return place ? std::optional(entries.begin()[*place]) : std::nullopt;
    }

private:
    enum class Side { Short, Beyond };

    std::optional<int> FindClosest(std::span<const BiasingScore> scores, BiasingScoreCategory category, Side side) const;

    IRandomProvider& m_randomProvider;
};

}  // namespace board
