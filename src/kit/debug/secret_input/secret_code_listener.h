#pragma once

#include <string>

#include "engine/base/listeners.h"

namespace debug {

// Waits for one code. When it has been typed, the owner opens its tool, and resets the listener once that is closed.
class SecretCodeListener : public engine::Living {
public:
    SecretCodeListener(std::string name, std::string code) : m_name(std::move(name)), m_targetCode(std::move(code)) {}

    const std::string& Name() const { return m_name; }
    const std::string& TargetCode() const { return m_targetCode; }
    bool Activated() const { return m_activated; }
    engine::Listeners<SecretCodeListener&> OnCodeStatusChangedEvent;

    // Hears all that has been typed so far. True when this call has activated the listener.
    bool OnCodeInputChanged(const std::string& code);
    void Reset();

private:
    void SetActivated(bool activated);

    const std::string m_name, m_targetCode;
    bool m_activated = false;
};

}  // namespace debug
