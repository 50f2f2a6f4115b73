/*
 * Writes one log entry when a primary press begins, not in each frame while it is held. The entry
 * has a line for each widget under that pixel, with its sorting order and its chain of parents.
 */
#include "kit/debug/ui_blocker_debugger.h"

#include <fmt/format.h>

#include "engine/app/engine.h"
#include "engine/data/type_registry.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "engine/ui/widget_events.h"

namespace debug {

static const engine::Registered<UIBlockerDebugger> s_uiBlockerDebugger;

UIBlockerDebugger& UIBlockerDebugger::GetInstance(engine::Stage& stage) {
    // Searches the stage instead of keeping a static pointer, so an instance that is already there
    // is used, however it was made.
    if (const auto present = stage.Find<UIBlockerDebugger>()) return *present;
    auto& made = stage.Create("UIBlockerDebugger").Add<UIBlockerDebugger>();
    stage.KeepAcrossLoads(made.Object());
    return made;
}

std::string UIBlockerDebugger::ReportAt(glm::vec2 pixel) const {
    std::string report = "Update - UI Raycast results:\n";
    for (const auto& hit : GetEngine().GetWidgetEvents().WidgetsAt(pixel)) {
        report += fmt::format("{} (sorting order: {})", hit.object->Name(), hit.sortOrder);
        // Starts at the hit object itself, so its name comes twice: "Label (sorting order: 3) >
        // Label > Panel".
        for (engine::Maybe<engine::SceneObject> object = hit.object; object; object = object->Parent()) report += " > " + object->Name();
        report += '\n';
    }
    return report;
}

void UIBlockerDebugger::OnUpdate() {
    const engine::Input& input = GetEngine().GetInput();
    if (input.DidPrimaryGoDown()) engine::WriteLog(engine::LogLevel::Info, ReportAt(input.PrimaryPosition()));
}

}  // namespace debug
