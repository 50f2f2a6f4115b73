#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/base/ordered.h"
#include "kit/presentation/currency_stream/tweens.h"

namespace engine {
class SceneObject;
}

namespace rewards {

// How the icons of one reward fly: how many, how fast, and along which way. Distances are in units of the destination's
// canvas, so that a flight looks the same on every screen.
class BaseCurrencyStreamSettings : public engine::Described {
public:
    using Ease = foundation::EasingFunction::Ease;

    // The bid that keeps the reward's counter in view against the HUD's lower bids.
    static constexpr int RewardHudPreferenceBid = 2;

    float BezierTweenDelay = 0;  // in seconds, like all times here
    float TweenDuration = 0;
    Ease TweenEasingMethod = Ease::EaseInQuad;
    glm::vec3 BezierControlPoint1{0};  // relative to the flight's start
    glm::vec3 BezierControlPoint2{0};  // relative to the flight's target
    float DelayBetweenItems = 0;
    std::optional<int> Count;  // how many icons fly, up to MaximumStreams; without a value, the reward's amount
    int MaximumStreams = 10;

    int IconCountFor(int amount) const { return std::min(std::max(MaximumStreams, 1), Count.value_or(amount)); }
    // The ways along which the icons fly; here one curve, from somewhere round the start.
    virtual presentation::Vector3Tweens BuildTweens(int count, const glm::vec3& start, const engine::SceneObject& target) const;
    // A curve that begins at a random point within the radius round `start`.
    std::shared_ptr<const presentation::Vector3Tween> ScatteredCurve(const glm::vec3& start, float radius,
                                                                     const engine::SceneObject& target, float delay) const;

    void Describe(engine::Fields& f) override;

protected:
    template <class Tween>
    std::shared_ptr<const presentation::Vector3Tween> Curve(const glm::vec3& start, const engine::SceneObject& target, float delay) const;

private:
    float m_spawnRadiusPercentageOfScreen = 0.02f;  // a share of the screen's width
};

// The flight of a sticker, which turns to lie as its place does.
class PromoPlayStickerStreamSettings : public BaseCurrencyStreamSettings {
public:
    presentation::Vector3Tweens BuildTweens(int count, const glm::vec3& start, const engine::SceneObject& target) const override;
};

// A flight whose icons burst apart before they set off.
class SpreadToCurveStreamSettings : public BaseCurrencyStreamSettings {
public:
    presentation::Vector3Tweens BuildTweens(int count, const glm::vec3& start, const engine::SceneObject& target) const override;

    void Describe(engine::Fields& f) override;

private:
    float m_distance = 0;
    float m_spreadDuration = 0;
    Ease m_spreadEasingMethod = Ease::EaseInQuad;
};

// All flights of a screen, by the type of stream: "Money", "EventCurrency".
class CurrencyStreamSettingsProvider : public engine::Asset {
public:
    const BaseCurrencyStreamSettings& Get(std::string_view streamType) const;

    void Describe(engine::Fields& f) override;

private:
    engine::OrderedMap<std::string, std::shared_ptr<BaseCurrencyStreamSettings>> m_map;
    engine::Shared<BaseCurrencyStreamSettings> m_default;
};

}  // namespace rewards
