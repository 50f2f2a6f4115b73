#pragma once

#include <string>

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace debug {

// The keypad on which a tester types a code.
class SecretInputPanelMono : public engine::Component {
public:
    engine::Listeners<const std::string&> OnInputEvent;
    void OnInput(const std::string& value) { OnInputEvent(value); }
};

// One of the keypad's keys.
class SecretInputPanelButtonMono : public engine::Component {
public:
    void OnPress();
    void Describe(engine::Fields& f) override;

private:
    std::string Value;
    engine::Ref<SecretInputPanelMono> Panel;
};

}  // namespace debug
