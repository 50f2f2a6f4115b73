#pragma once

#include <memory>

#include "engine/base/list.h"
#include "kit/debug/debug_menu_page.h"

namespace settings {
class GameSettingsDataModel;
}

namespace debug {

// Shows one settings model as JSON, without what is empty.
class RemoteSettingsButton : public engine::Component {
public:
    void Initialise(std::shared_ptr<const settings::GameSettingsDataModel> model, engine::Label& settingsText);
    void OnButtonPressed();

    void Describe(engine::Fields& f) override;

private:
    std::shared_ptr<const settings::GameSettingsDataModel> m_model;
    engine::Ref<engine::Label> m_settingsText;
};

// Lists the settings that are in force, with a button for each model.
class RemoteSettingsServiceMonitor : public engine::Component {
public:
    // Brings the settings up to date with what the content engine has fetched, and lists them anew.
    void OnRefreshSettingsClicked();
    void OnCopyToClipboardClicked();

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override { RefreshContent(); }

private:
    void RefreshContent();

    engine::Shared<engine::Template> m_buttonTemplate;
    engine::Ref<engine::SceneObject> m_rows;
    engine::Ref<engine::Label> m_settingsText;
    engine::List<engine::Ref<engine::SceneObject>> m_buttons;
};

// The page of the testers' menu on which the list of settings stands.
class RemoteSettingsServiceDebugMenuPage : public DebugMenuPage {};

}  // namespace debug
