#pragma once

#include <string>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace tutorial {

class ObjectFinderSystem;

// Lets the tutorial find an object by a key, for as long as this component is active.
class ObjectIdentifier : public engine::Component {
public:
    const std::string& Key() const { return m_key; }
    void ChangeKey(std::string key);
    void DeregisterFromSystem();

    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override { RegisterWithSystem(); }
    void OnEnabled() override { RegisterWithSystem(); }
    void OnDisabled() override { DeregisterFromSystem(); }
    void OnDestroyed() override { DeregisterFromSystem(); }

private:
    void RegisterWithSystem();

    std::string m_key;
    engine::Ref<ObjectFinderSystem> m_finder;
    bool m_isRegistered = false;
};

// Where an arrow points: one that points up sits below its target.
enum class TutorialArrowDirection { Up, Left, Down, Right };

// An object that knows better than the tutorial on which side there is room for an arrow.
class IArrowObjectIdentifier {
public:
    virtual ~IArrowObjectIdentifier() = default;
    virtual TutorialArrowDirection OverrideDirection() const = 0;
};

class ArrowObjectIdentifier : public ObjectIdentifier, public IArrowObjectIdentifier {
public:
    TutorialArrowDirection OverrideDirection() const override { return m_overrideDirection; }
    void Describe(engine::Fields& f) override;

private:
    TutorialArrowDirection m_overrideDirection{};
};

}  // namespace tutorial
