#include "game/rewards/streams/currency_stream_settings.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/scene/stage.h"

namespace rewards {

namespace {

const engine::Registered<BaseCurrencyStreamSettings> s_baseStreamSettings;
const engine::Registered<PromoPlayStickerStreamSettings> s_stickerStreamSettings;
const engine::Registered<SpreadToCurveStreamSettings> s_spreadStreamSettings;
const engine::Registered<CurrencyStreamSettingsProvider> s_streamSettingsProvider;

// How long a unit of the widget's canvas is in the world.
float CanvasUnitAt(const engine::SceneObject& widget) {
    const auto canvas = widget.FindInParents<engine::Canvas>();
    return canvas ? glm::length(glm::vec3(canvas->Object().WorldMatrix()[0])) : 1;
}

}  // namespace

void BaseCurrencyStreamSettings::Describe(engine::Fields& f) {
    f("BezierTweenDelay", BezierTweenDelay)("TweenDuration", TweenDuration)("TweenEasingMethod", TweenEasingMethod);
    f("BezierControlPoint1", BezierControlPoint1)("BezierControlPoint2", BezierControlPoint2)("DelayBetweenItems", DelayBetweenItems);
    f("Count", Count)("MaximumStreams", MaximumStreams)("SpawnRadiusPercentageOfScreen", m_spawnRadiusPercentageOfScreen);
}

template <class Tween>
std::shared_ptr<const presentation::Vector3Tween> BaseCurrencyStreamSettings::Curve(const glm::vec3& start,
                                                                                    const engine::SceneObject& target, float delay) const {
    const float unit = CanvasUnitAt(target);
    return std::make_shared<Tween>(start, target.Position(), BezierControlPoint1 * unit, BezierControlPoint2 * unit,
                                   presentation::TweenTiming{TweenDuration, delay, TweenEasingMethod});
}

std::shared_ptr<const presentation::Vector3Tween> BaseCurrencyStreamSettings::ScatteredCurve(const glm::vec3& start, float radius,
                                                                                             const engine::SceneObject& target,
                                                                                             float delay) const {
    const float unit = CanvasUnitAt(target);
    return std::make_shared<presentation::RandomStartBezierTweenBuilder>(
        start, radius, target.Position(), BezierControlPoint1 * unit, BezierControlPoint2 * unit,
        presentation::TweenTiming{TweenDuration, delay, TweenEasingMethod});
}

presentation::Vector3Tweens BaseCurrencyStreamSettings::BuildTweens(int, const glm::vec3& start, const engine::SceneObject& target) const {
    const auto screenWidth = static_cast<float>(target.GetStage().GetEngine().GetScreen().Size().x);
    return {ScatteredCurve(start, m_spawnRadiusPercentageOfScreen * screenWidth, target, BezierTweenDelay)};
}

presentation::Vector3Tweens PromoPlayStickerStreamSettings::BuildTweens(int, const glm::vec3& start,
                                                                        const engine::SceneObject& target) const {
    return {Curve<presentation::BezierVector3Tween>(start, target, 0),
            std::make_shared<presentation::EngineVector3Tween>(glm::vec3(0), target.Euler(),
                                                               presentation::TweenTiming{TweenDuration, 0, TweenEasingMethod},
                                                               presentation::EngineTransformTweenIds::Rotation)};
}

void SpreadToCurveStreamSettings::Describe(engine::Fields& f) {
    BaseCurrencyStreamSettings::Describe(f);
    f("Distance", m_distance)("SpreadDuration", m_spreadDuration)("SpreadEasingMethod", m_spreadEasingMethod);
}

presentation::Vector3Tweens SpreadToCurveStreamSettings::BuildTweens(int count, const glm::vec3& start,
                                                                     const engine::SceneObject& target) const {
    if (count == 1) return {Curve<presentation::BezierVector3Tween>(start, target, 0)};
    return {std::make_shared<presentation::RandomSpreadTween>(start, m_distance * CanvasUnitAt(target),
                                                              presentation::TweenTiming{m_spreadDuration, 0, m_spreadEasingMethod}),
            Curve<presentation::MoneyBezierTween>(start, target, BezierTweenDelay)};
}

void CurrencyStreamSettingsProvider::Describe(engine::Fields& f) { f("Map", m_map)("Default", m_default); }

const BaseCurrencyStreamSettings& CurrencyStreamSettingsProvider::Get(std::string_view streamType) const {
    const auto* own = m_map.Find(streamType);
    return *engine::Maybe((own ? *own : m_default).get());
}

}  // namespace rewards
