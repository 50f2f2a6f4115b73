#pragma once

#include "match3/core/basics/rng.h"

namespace match3 {

// Turns a probability into a sequence of yes and no.
class IProbabilityIterator {
public:
    virtual ~IProbabilityIterator() = default;
    virtual void SetProbability(Number probability) = 0;
    virtual bool GetNext() = 0;
};

// Spaces its answers evenly: at a probability of 0.25 every fourth one is yes.
class RegularProbabilityIterator : public IProbabilityIterator {
public:
    RegularProbabilityIterator(Number probability, Number initialProgress) : m_probability(probability), m_progress(initialProgress) {}

    void SetProbability(Number probability) override { m_probability = probability; }
    bool GetNext() override {
        m_progress += m_probability;
        if (m_progress < 1) return false;
        m_progress -= 1;
        return true;
    }

private:
    Number m_probability;
    Number m_progress;
};

class RandomProbabilityIterator : public IProbabilityIterator {
public:
    RandomProbabilityIterator(Number probability, RNG& rng) : m_probability(probability), m_rng(rng) {}

    void SetProbability(Number probability) override { m_probability = probability; }
    bool GetNext() override { return m_rng.NextNumber() <= m_probability; }

private:
    Number m_probability;
    RNG& m_rng;
};

}  // namespace match3
