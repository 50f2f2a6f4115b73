#include "app/debug/experiments_debug_page.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "game/tutorial/game_ftue_service.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/config/ftue_settings.h"
#include "rules/experiments/experiments_settings_provider.h"
#include "rules/experiments/game_account_experiment_save.h"
#include "rules/experiments/game_experiments_service.h"
#include "services/content/game_content_service.h"
#include "services/settings/remote_settings_service.h"

namespace debug {

namespace {

const engine::Registered<ExperimentsDebugPage> s_experimentsDebugPage;

// Reads the experiments from the settings, as the experiment service may have dropped some from its list.
engine::List<experiments::Experiment> LoadExperiments() {
    const auto& remoteSettings = *foundation::ServiceManager::Get<settings::RemoteSettingsService>();
    return experiments::ExperimentsSettingsProvider(remoteSettings, framework::AppMono::Service<content::GameContentService>()->CAS())
        .GetExperiments();
}

struct ExperimentGroupButton : engine::Component {
    engine::Ref<ExperimentsDebugPage> page;
    std::string experimentName, groupName;

    void OnPressed() { page->ForceGroup(experimentName, groupName); }
};

}  // namespace

void ExperimentsDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("ExperimentsLabel", m_experimentsLabel)("Rows", m_rows)("ButtonTemplate", m_buttonTemplate);
}

void ExperimentsDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    Refresh();
}

void ExperimentsDebugPage::OnPageClosed() {
    DebugMenuPage::OnPageClosed();
    CleanUp();
}

void ExperimentsDebugPage::ForceGroup(const std::string& experimentName, const std::string& groupName) {
    auto& service = *framework::AppMono::Service<experiments::GameExperimentsService>();
    account::GameAccount& account = framework::AppMono::Service<account::GameAccountService>()->Account();
    service.ClearExperiments();
    experiments::GameAccountExperimentSave(account).SetGroupForExperiment(experimentName, groupName);
    service.ApplyExperiments();

    // Reloads the tutorial's settings, so that another variation of it holds at once.
    framework::AppMono::Service<tutorial::GameFTUEService>()->Init();
    auto& ftueSettings = *framework::AppMono::Service<config::FTUESettingsProviderService>();
    ftueSettings.Init();
    account.CreateFixedFTUESequences(ftueSettings.GetSettings());

    Refresh();
}

void ExperimentsDebugPage::Refresh() {
    CleanUp();
    const auto& service = *framework::AppMono::Service<experiments::GameExperimentsService>();
    for (const experiments::Experiment& experiment : LoadExperiments()) {
        const auto saved = service.TryGetGroupForExperiment(experiment.Profile.Name);
        for (const auto& group : experiment.Profile.Groups) CreateButton(experiment.Profile.Name, group.Name, saved == group.Name);
    }
    m_experimentsLabel->SetText("Active Experiments " + service.ToString());
}

void ExperimentsDebugPage::CreateButton(const std::string& experimentName, const std::string& groupName, bool isSaved) {
    engine::SceneObject& object = Object().GetStage().Create(*m_buttonTemplate, m_rows.Get());
    object.SetName("Button");
    object.SetSiblingIndex(0);
    m_groupButtons.Add(object);

    engine::Label& label = *object.FindInChildren<engine::Label>();
    label.SetText(experimentName + " | " + groupName);
    label.SetColour(isSaved ? engine::Colour{0, 1, 0, 1} : engine::Colour{1, 0, 0, 1});

    auto& button = object.Add<ExperimentGroupButton>();
    button.page = this;
    button.experimentName = experimentName;
    button.groupName = groupName;
    object.Find<engine::Button>()->Clicked().Add(&button, &ExperimentGroupButton::OnPressed);
}

void ExperimentsDebugPage::CleanUp() {
    for (const auto& button : std::exchange(m_groupButtons, {})) {
        if (button) button->Destroy();
    }
}

}  // namespace debug
