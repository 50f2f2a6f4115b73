#include "engine/draw/pictures/gradient.h"

#include "engine/data/fields.h"

namespace engine {

namespace {

// The keys round a time, and how far it lies between them.
template <class Key>
std::tuple<const Key&, const Key&, float> Around(const std::vector<Key>& keys, float time, bool isStepped) {
    const auto next = std::find_if(keys.begin(), keys.end(), [time](const Key& key) { return key.time >= time; });
    if (next == keys.end()) return {keys.back(), keys.back(), 0.f};
    if (next == keys.begin() || isStepped) return {*next, *next, 0.f};
    const Key& before = *(next - 1);
    return {before, *next, (time - before.time) / (next->time - before.time)};
}

}  // namespace

Gradient::Gradient(std::vector<ColourKey> colours, std::vector<AlphaKey> alphas)
    : m_colours(std::move(colours)), m_alphas(std::move(alphas)) {}

Gradient::Gradient(const Colour& colour) : m_colours{{0, colour}}, m_alphas{{0, colour.a}} {}

Colour Gradient::Evaluate(float time) const {
    Colour colour;
    if (!m_colours.empty()) {
        const auto [from, to, share] = Around(m_colours, time, m_isStepped);
        colour = Colour::Mix(from.colour, to.colour, share);
    }
    colour.a = 1;
    if (!m_alphas.empty()) {
        const auto [from, to, share] = Around(m_alphas, time, m_isStepped);
        colour.a = from.alpha + (to.alpha - from.alpha) * share;
    }
    return colour;
}

void Gradient::ColourKey::Describe(Fields& f) { f("Time", time)("Colour", colour); }
void Gradient::AlphaKey::Describe(Fields& f) { f("Time", time)("Alpha", alpha); }
void Gradient::Describe(Fields& f) { f("Colours", m_colours)("Alphas", m_alphas)("Stepped", m_isStepped); }

}  // namespace engine
