#pragma once

#include <string>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "kit/framework/services/service.h"

namespace engine {
class Engine;
class SceneObject;
}  // namespace engine

namespace debug {

class SecretCodeListener;

// Opens testers' tools in any build. Who holds two fingers in the lower left and the upper right corner, or the key P, for two to
// four seconds gets a keypad when he lets go; the tool whose code he types opens.
class SecretInputService : public framework::IService, public framework::IUpdateSubscriber, public engine::Living {
public:
    static constexpr const char* k_panelTemplateResourcesPath = "Prefabs/SecretInput/SecretCodePanel";

    explicit SecretInputService(engine::Engine& engine) : m_engine(engine) {}

    // Whether the fingers are watched. A keypad that is open stays.
    bool InputPanelAllowed() const { return m_inputPanelAllowed; }
    void SetInputPanelAllowed(bool allowed) { m_inputPanelAllowed = allowed; }

    // Adds a tool's code. A listener that is here already is not added twice.
    void AddSecretCodeListener(SecretCodeListener& listener);
    void RemoveSecretCodeListener(SecretCodeListener& listener);

    bool InputPanelShown() const { return m_inputPanelShown; }
    void EnableInputPanel(bool enable);
    // All keys that were pressed since the keypad opened or the last pause.
    const std::string& CodeString() const { return m_codeString; }
    void ResetCodeString() { m_codeString.clear(); }

    void Update() override;

private:
    bool TouchCombinationToShowInputPanelIsActive() const;
    void UpdateOpenPanel(float seconds);
    void OnPanelInput(const std::string& input);

    engine::Engine& m_engine;
    bool m_inputPanelAllowed = false;
    bool m_inputPanelShown = false;
    std::string m_codeString;
    engine::Ref<engine::SceneObject> m_panelObject;
    float m_showInputPanelTimer = 0;   // how long the fingers have been held
    float m_panelEntryResetTimer = 0;  // seconds until the typed code is dropped; runs on below 0 until the keypad goes
    engine::List<engine::Ref<SecretCodeListener>> m_codes;
};

}  // namespace debug
