#pragma once

#include <vector>

#include "engine/base/colour.h"

namespace engine {

class Fields;

// A colour that changes from 0 to 1: colours and opacities have keys of their own.
class Gradient {
public:
    struct ColourKey {
        float time = 0;
        Colour colour;

        void Describe(Fields& f);
    };
    struct AlphaKey {
        float time = 0;
        float alpha = 1;

        void Describe(Fields& f);
    };

    Gradient() = default;
    Gradient(std::vector<ColourKey> colours, std::vector<AlphaKey> alphas);
    explicit Gradient(const Colour& colour);

    // The colour at that time; white without keys.
    Colour Evaluate(float time) const;

    void Describe(Fields& f);

private:
    std::vector<ColourKey> m_colours;
    std::vector<AlphaKey> m_alphas;
    bool m_isStepped = false;  // jumps from key to key
};

}  // namespace engine
