#pragma once

#include <vector>

namespace engine {

class Fields;

// A keyframed curve through time and value pairs, smooth by the tangents of its keys; before the first key and after
// the last one it stays level.
class Curve {
public:
    struct Key {
        float time = 0;
        float value = 0;
        float inTangent = 0;
        float outTangent = 0;

        void Describe(Fields& f);
        friend bool operator==(const Key&, const Key&) = default;
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys);

    static Curve Linear(float startTime, float startValue, float endTime, float endValue);
    static Curve Constant(float value) { return Curve({{0, value}}); }

    const std::vector<Key>& Keys() const { return m_keys; }
    bool IsEmpty() const { return m_keys.empty(); }

    // The value at that time; 0 for a curve without keys.
    float Evaluate(float time) const;

    void Describe(Fields& f);
    friend bool operator==(const Curve&, const Curve&) = default;

private:
    std::vector<Key> m_keys;
};

}  // namespace engine
