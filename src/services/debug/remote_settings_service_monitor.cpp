#include "services/debug/remote_settings_service_monitor.h"

#include "engine/app/engine.h"
#include "engine/base/type_name.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "kit/debug/menu_note.h"
#include "kit/foundation/json.h"
#include "services/settings/remote_settings_service.h"

namespace debug {

static const engine::Registered<RemoteSettingsButton> s_remoteSettingsButton;
static const engine::Registered<RemoteSettingsServiceMonitor> s_remoteSettingsServiceMonitor;
static const engine::Registered<RemoteSettingsServiceDebugMenuPage> s_remoteSettingsPage;

void RemoteSettingsButton::Initialise(std::shared_ptr<const settings::GameSettingsDataModel> model, engine::Label& settingsText) {
    m_model = std::move(model);
    m_settingsText = settingsText;
}

void RemoteSettingsButton::OnButtonPressed() {
    using enum engine::FieldStyle;
    engine::Value json = engine::ParseJson(foundation::Json::Serialize(*m_model, false, {OmitNull | OmitDefault | ByName}));
    // Masks a password, as the text goes to the screen and the clipboard.
    if (const auto* password = json.Find("password"); password && *password != engine::Value("")) json.Set("password", "***");
    m_settingsText->SetText(engine::WriteJson(json, true));
    if (const auto page = m_settingsText->Object().FindInParents<engine::ScrollView>()) page->SetVerticalPosition(1);
}

void RemoteSettingsButton::Describe(engine::Fields& f) { f("OnButtonPressed", &RemoteSettingsButton::OnButtonPressed); }

void RemoteSettingsServiceMonitor::OnRefreshSettingsClicked() {
    const bool isRemote = foundation::ServiceManager::Get<settings::RemoteSettingsService>()->RefreshSettingsFromContentEngine();
    if (isRemote) RefreshContent();
    MenuNote::Show(Object().GetStage(), isRemote ? "The settings are those of the server now." : "The server has sent no settings yet.");
}

void RemoteSettingsServiceMonitor::OnCopyToClipboardClicked() { MenuNote::Copy(GetEngine(), m_settingsText->Text()); }

void RemoteSettingsServiceMonitor::RefreshContent() {
    for (const auto& button : std::exchange(m_buttons, {})) {
        if (button) button->Destroy();
    }
    m_settingsText->SetText({});

    const auto provider = foundation::ServiceManager::Get<settings::RemoteSettingsService>()->GetSettingsDataModelProviderCopy();
    for (const auto& [type, entry] : provider.DataModels()) {
        const std::string name(entry.modelClass.name.substr(entry.modelClass.name.rfind('.') + 1));
        engine::SceneObject& button = Object().GetStage().Create(*m_buttonTemplate, m_rows.Get());
        button.SetName(name);
        button.FindInChildren<engine::Label>()->SetText(name);
        button.Find<RemoteSettingsButton>()->Initialise(entry.model, *m_settingsText);
        m_buttons.Add(button);
    }
}

void RemoteSettingsServiceMonitor::Describe(engine::Fields& f) {
    f("ButtonTemplate", m_buttonTemplate)("Rows", m_rows)("SettingsText", m_settingsText);
    f("OnRefreshSettingsClicked", &RemoteSettingsServiceMonitor::OnRefreshSettingsClicked);
    f("OnCopyToClipboardClicked", &RemoteSettingsServiceMonitor::OnCopyToClipboardClicked);
}

}  // namespace debug
