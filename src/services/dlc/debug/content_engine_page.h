/*
 * Declares the component behind a debug page that lists content in three sections. m_viewing names
 * one section and SetContentEngineServiceMonitorViewing takes one from outside, while AddTitle,
 * AddEntry and AddButton are the private steps for the listing's parts. The press handlers and the
 * cooldown handler are private too, so other classes can't call them by name.
 */
#pragma once

#include "engine/base/task.h"
#include "kit/debug/debug_menu_page.h"

namespace engine {
class TextField;
}

namespace dlc {

class ContentEngineService;

// Adds nothing to its base; it exists to be a type of its own.
class ContentEnginePage : public debug::DebugMenuPage {};

// Shows testers the content engine's catalog, one section at a time, and lets them drive the service.
class ContentEngineServiceMonitor : public engine::Component, public engine::IUpdated {
public:
    enum class Viewing { Experiments, Events, OTAs };

    void SetContentEngineServiceMonitorViewing(Viewing section);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void RefreshContent();
    // Adds a section's title, and returns whether that section is open.
    bool AddTitle(const std::string& name, std::size_t count, Viewing section);
    void AddEntry(const std::string& key, std::string json);
    // The callback is taken by value, so a caller can pass a temporary lambda that holds copies of
    // what it needs.
    void AddButton(const engine::Template& original, const std::string& name, const std::string& label, std::function<void()> onPressed);
    void Copy(const std::string& text) const;
    void Tell(std::string text) const;

    void OnRequestRemoteContentClicked();
    void OnUpdateLocalContentClicked();
    void OnEnableAutomaticRefreshClicked();
    void OnDisableAutomaticRefreshClicked();
    void OnSwitchUserClicked();
    void OnCopyToClipboardClicked();
    void OnCopyStagingToClipboardClicked();
    void OnCopyMasterToClipboardClicked();
    void OnCopyExperimentIdsToClipboardClicked();
    void OnCopyExperimentLabelsToClipboardClicked();
    void OnDeleteContentDataStoreClicked();
    void OnRemoteRefreshCooldownUpdated(const std::string& text);

    engine::Shared<engine::Template> m_entryTemplate, m_titleTemplate;
    engine::Ref<engine::SceneObject> m_listing;
    engine::Ref<engine::Label> m_contentText, m_queuedRequestsText, m_activeRequestsText;
    engine::Ref<engine::TextField> m_refreshCooldownInputField;
    engine::Ref<ContentEngineService> m_contentEngineService;
    engine::List<engine::Ref<engine::SceneObject>> m_contentObjects;
    // The initial value means that a section is chosen even before
    // SetContentEngineServiceMonitorViewing is first called.
    Viewing m_viewing = Viewing::Experiments;
};

}  // namespace dlc
