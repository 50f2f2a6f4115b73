/*
 * Passes the Value of a pressed key to its keypad, whose OnInputEvent hands it on; a key without a
 * Panel does nothing. Describe names the fields and the press handler for the engine.
 */
#include "kit/debug/secret_input/secret_input_panel_mono.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace debug {

namespace {

const engine::Registered<SecretInputPanelMono> s_secretInputPanelMono;
const engine::Registered<SecretInputPanelButtonMono> s_secretInputPanelButtonMono;

}  // namespace

void SecretInputPanelButtonMono::Describe(engine::Fields& f) {
    f("Value", Value)("Panel", Panel)("OnPress", &SecretInputPanelButtonMono::OnPress);
}

void SecretInputPanelButtonMono::OnPress() {
    if (Panel) Panel->OnInput(Value);
}

}  // namespace debug
