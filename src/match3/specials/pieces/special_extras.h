#pragma once

#include <string>
#include <vector>

#include "match3/core/entities/extra_proxy.h"
#include "match3/specials/pieces/special_module.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

// What the kinds of specials need besides the settings that all of them have. Each is the `Extra` of its special.

class LineBombExtraProxySO : public ExtraProxySO {
public:
    std::vector<std::string> activatingMessages;  // sent to the bomb's view when the bomb goes off

    void Describe(engine::Fields& f) override;
};

class AreaBombExtraProxySO : public ExtraProxySO {
public:
    Number blastSpeed = 0;  // rings a second
    int blastRadius = 0;
    bool instantBlast = false;

    void Describe(engine::Fields& f) override;
};

// Marks bombs that hit their cell and its four neighbours when they start.
class IPlusShapeBlast {
public:
    virtual ~IPlusShapeBlast() = default;
};

class TargetBombWithPlusShapedBlastExtraProxySO : public ExtraProxySO, public IPlusShapeBlast {
    void Describe(engine::Fields&) override {}
};

// The settings of a double target bomb. Its projectiles set out in different directions, spread evenly between two angles.
class DoubleTargetBombExtraProxySO : public ExtraProxySO, public IPlusShapeBlast {
public:
    NumberVector2 spawnOffset{};  // a projectile's first move away from the bomb, in cells, before it is turned by its angle
    Number minSpawnAngle = 0;     // degrees
    Number maxSpawnAngle = 0;
    int numProjectilesToSpawn = 2;

    void Describe(engine::Fields& f) override;
};

class ColourBombExtraProxySO : public ExtraProxySO {
public:
    EntityViewAnimation triggerIntroAnimation;
    EntityViewAnimation triggerLoopAnimation;
    EntityViewAnimation disappearAnimation;
    EntityViewAnimation entityTargetedAnimation;  // played on each piece that a beam has reached
    Number targetAcquisitionStaggerTime = 0;      // seconds from one piece to the next
    Number ignitionDelay = 0;                     // seconds from the last piece taken to the bomb's effect

    void Describe(engine::Fields& f) override;
};

// A colour bomb that turns the pieces into other specials and sets them off.
class ColourBombComboExtraProxySO : public ColourBombExtraProxySO {
public:
    Number staggeredTriggerSpacing = 0;  // seconds from one special to the next
    std::vector<std::string> spawnableTypes;
    std::vector<std::string> spawnMessages;  // sent to the bomb's view for each special that it makes

    void Describe(engine::Fields& f) override;
};

enum class InGameBoostFlipOptionsEnum { NoFlip, FlipWhenLeftOfBoardCentre, FlipWhenRightOfBoardCentre };

class InGameBoostExtraProxySO : public ExtraProxySO {
public:
    InGameBoostFlipOptionsEnum flipMode = InGameBoostFlipOptionsEnum::NoFlip;
    EVDVector3Specification entityScaleViewDriver;  // the scale of a flipped boost
    bool targetEntityCentre = false;                // whether the boost stands on the middle of a larger entity

    void Describe(engine::Fields& f) override;
};

class PassengerEntityDamageExtraProxySO : public ExtraProxySO, public IPassengerEntityDamageSettings {
public:
    int DamageWidth() const override { return m_damageWidth; }
    int DamageHeight() const override { return m_damageHeight; }
    bool TargetCentre() const override { return m_targetCentre; }
    const EVDAnimationSpecification& PassengerIdleAnimationSpecification() const override { return m_passengerIdleAnimation; }
    const EntityViewAnimation& PassengerActivatedAnimation() const override { return m_passengerActivatedAnimation; }

    void Describe(engine::Fields& f) override;

private:
    int m_damageWidth = 0;
    int m_damageHeight = 0;
    bool m_targetCentre = false;
    EVDAnimationSpecification m_passengerIdleAnimation;
    EntityViewAnimation m_passengerActivatedAnimation;
};

}  // namespace match3
