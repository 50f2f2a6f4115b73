/*
 * Puts a sheet with buttons on the stage and waits until one is pressed. Show takes its turn, has
 * Build create the sheet from two templates, and then waits on a task source that the buttons
 * share. A click fills that source with the name of the button's object, and Show returns it as
 * the outcome.
 */
#include "stand_ins/device/test_sheets.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/base/undo.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"

namespace stand_ins {

using engine::SceneObject;

namespace {

// A button of a sheet. It is added in code, because templates also exist in Production builds, which don't have this class.
class OutcomeButton : public engine::Component {
public:
    void Offer(engine::TaskSource<std::string> chosen) {
        m_chosen = std::move(chosen);
        Object().Find<engine::Button>()->Clicked().Add(this, &OutcomeButton::OnClicked);
    }

private:
    void OnClicked() {
        // The sheet stays until Show wakes up, so a second click can still arrive; the first one
        // counts.
        if (!m_chosen.IsCompleted()) m_chosen.SetResult(Object().Name());
    }

    engine::TaskSource<std::string> m_chosen;
};

void WriteOn(const SceneObject& object, std::string_view path, const std::string& text) {
    object.FindChild(path)->Find<engine::Label>()->SetText(text);
}

}  // namespace

engine::Task<std::string> TestSheets::Show(Sheet sheet, std::stop_token stop) {
    const auto turn = co_await m_turn.Take();
    const engine::TaskSource<std::string> chosen;
    const engine::Ref<SceneObject> shown = Build(sheet, chosen);
    // Runs on every way out, also when a stop ends the wait with an exception. It is declared
    // after the turn and so destroyed before it: the old sheet is gone before the next one gets
    // its turn.
    const engine::Undo takeAway([&] {
        if (shown) shown->Destroy();
    });
    co_await engine::WaitUntil([chosen] { return chosen.IsCompleted(); }, stop);
    co_return chosen.GetTask().Result();
}

SceneObject& TestSheets::Build(const Sheet& sheet, const engine::TaskSource<std::string>& chosen) {
    const auto sheetTemplate = m_engine.GetAssets().Load<engine::Template>("StandIns/TestSheet");
    const auto buttonTemplate = m_engine.GetAssets().Load<engine::Template>("StandIns/OutcomeButton");
    if (!sheetTemplate || !buttonTemplate) throw engine::Error("The test sheet's templates are missing");
    engine::Stage& stage = m_engine.GetStage();
    SceneObject& root = stage.Create(*sheetTemplate);
    stage.KeepAcrossLoads(root);
    SceneObject& panel = *root.FindChild("Sheet");
    WriteOn(panel, "Banner", "TEST · " + sheet.reassurance);
    WriteOn(panel, "Title", sheet.title);
    WriteOn(panel, "Text", sheet.text);
    for (const std::string& outcome : sheet.outcomes) {
        SceneObject& button = stage.Create(*buttonTemplate, &panel);
        // OnClicked reports this name, so two outcomes of one sheet can be told apart only if
        // their texts differ.
        button.SetName(outcome);
        WriteOn(button, "Text", outcome);
        button.Add<OutcomeButton>().Offer(chosen);
    }
    return root;
}

}  // namespace stand_ins
