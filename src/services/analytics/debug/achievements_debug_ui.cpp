/*
 * Lets testers try the achievements service by hand: a dropdown picks the achievement, a text
 * field gives the number of steps, and buttons pass these on. OnCreated has to run before the
 * handlers, as it fetches the service and fills the dropdown that SelectedId reads. Handlers that
 * change an achievement first write a note to the log and the screen through Tell. Fetched data
 * goes to a label on a panel of its own.
 */
#include <algorithm>
#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/menu_note.h"
#include "services/analytics/achievements_service.h"

namespace analytics {

namespace {

void Note(const std::string& line) { engine::WriteLog(engine::LogLevel::Info, line); }

// Testers' panel for the platform's achievements.
class AchievementsDebugUi : public engine::Component {
public:
    // The note goes out before the call, here and in the next three handlers, so it tells of the
    // press and not of its result.
    void OnUnlockPressed() {
        Tell("Unlock pressed: " + SelectedId());
        m_service->Unlock(SelectedId());
    }
    void OnIncrementPressed() {
        Tell(fmt::format("Increment pressed: {} - {}", SelectedId(), Steps()));
        m_service->Increment(SelectedId(), Steps());
    }
    void OnSetStepTotalPressed() {
        Tell(fmt::format("Set step total pressed: {} - {}", SelectedId(), Steps()));
        m_service->SetStepTotal(SelectedId(), Steps());
    }
    void OnRevealPressed() {
        Tell("Reveal pressed " + SelectedId());
        m_service->Reveal(SelectedId());
    }
    void OnShowAchievements() { m_service->DisplayAchievements(); }

    engine::Task<> OnGetAchievementData() {
        std::string text;
        // The text is gathered in a local, so label and panel change only after the whole list has
        // come. An empty list still opens the panel, with no text in it.
        for (const Achievement& achievement : co_await m_service->GetAchievementData()) {
            Note("Achievement: " + achievement.ToString());
            text += "Achievement: " + achievement.ToString() + "\n";
        }
        m_achievementText->SetText(text);
        m_achievementPanel->SetActive(true);
    }
    // Copies what the label holds, without asking the service again.
    void OnCopyAchievementDataToClipboard() { debug::MenuNote::Copy(GetEngine(), m_achievementText->Text()); }
    void OnCloseAchievementPanel() { m_achievementPanel->SetActive(false); }

    void Describe(engine::Fields& f) override {
        using Ui = AchievementsDebugUi;
        f("AchievementDropdown", m_achievementDropdown)("IncrementInputField", m_incrementInputField);
        f("AchievementPanel", m_achievementPanel)("AchievementText", m_achievementText)("OnUnlockPressed", &Ui::OnUnlockPressed);
        f("OnIncrementPressed", &Ui::OnIncrementPressed)("OnSetStepTotalPressed", &Ui::OnSetStepTotalPressed);
        f("OnRevealPressed", &Ui::OnRevealPressed)("OnShowAchievements", &Ui::OnShowAchievements);
        f("OnGetAchievementData", &Ui::OnGetAchievementData)("OnCloseAchievementPanel", &Ui::OnCloseAchievementPanel);
        f("OnCopyAchievementDataToClipboard", &Ui::OnCopyAchievementDataToClipboard);
    }

protected:
    void OnCreated() override {
        m_service = foundation::ServiceManager::Get<AchievementsService>();
        for (const std::string& id : m_service->GetAchievementIds()) m_achievementDropdown->AddOption(id);
        OnCloseAchievementPanel();
    }

private:
    void Tell(const std::string& text) const {
        Note(text);
        debug::MenuNote::Show(Object().GetStage(), text);
    }
    // The id of the selected achievement; empty while there is none to select.
    std::string SelectedId() const {
        // The dropdown's own options are read, not the service's list, so the index from Value
        // fits the list it is used on.
        const auto& ids = m_achievementDropdown->Options();
        return ids.empty() ? "" : ids[m_achievementDropdown->Value()];
    }
    // Text without a number counts as 1, and so does a number below 1: " 5 " gives 5, while "abc"
    // and "-3" give 1. The service is thus never handed zero or negative steps.
    int Steps() const { return std::max(engine::ParseInt(engine::Trim(m_incrementInputField->Text())).value_or(1), 1); }

    engine::Ref<engine::Dropdown> m_achievementDropdown;
    engine::Ref<engine::TextField> m_incrementInputField;
    engine::Ref<engine::SceneObject> m_achievementPanel;
    engine::Ref<engine::Label> m_achievementText;
    engine::Maybe<AchievementsService> m_service;
};

// The page of the testers' menu whose template holds the achievements' panel.
class AchievementsDebugPage : public debug::DebugMenuPage {};

const engine::Registered<AchievementsDebugUi> s_achievementsDebugUi;
const engine::Registered<AchievementsDebugPage> s_achievementsDebugPage;

}  // namespace

}  // namespace analytics
