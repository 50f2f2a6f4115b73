/*
 * Compares the whole typed text with one code and reports each change of state; once activated, it
 * ignores input until Reset.
 */
#include "kit/debug/secret_input/secret_code_listener.h"

namespace debug {

bool SecretCodeListener::OnCodeInputChanged(const std::string& code) {
    if (m_activated || code != m_targetCode) return false;
    SetActivated(true);
    return true;
}

void SecretCodeListener::Reset() {
    if (m_activated) SetActivated(false);
}

void SecretCodeListener::SetActivated(bool activated) {
    m_activated = activated;
    OnCodeStatusChangedEvent(*this);
}

}  // namespace debug
