#include "app/qa/content/content_check.h"
#include "app/qa/content/names.h"
#include "engine/assets/assets.h"
#include "engine/draw/canvas.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "kit/framework/flow/flow_view_mono.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace qa {

namespace {

// What would keep the player from seeing this screen, which is loaded by itself, or from closing it. A template with neither a canvas nor
// a view is a part of something, such as a medallion.
void CheckScreen(const engine::SceneObject& root, Problems& problems) {
    const auto view = root.Find<framework::IFlowViewMono>();
    const bool hasCanvas = root.FindInChildren<engine::Canvas>() != nullptr;
    if (view && !hasCanvas) problems.emplace_back("nobody sees this screen, for it has no Canvas");
    if (hasCanvas && !view) problems.emplace_back("nobody sees this screen, for its root has no component FM…");
    const auto* const animated = dynamic_cast<const framework::FMAnimated*>(view.Get());
    const auto animation = animated ? animated->GetAnimationFSMMono() : nullptr;
    if (animated && !(animation && animation->TryGetClipForState("Show")))
        problems.emplace_back("nobody sees this screen, for its component FM… names no AnimationFSMMono that knows \"Show\"");
}

}  // namespace

Problems CheckScreens(const Content& content) {
    const std::vector<std::string> assets = content.assets.List("");
    Problems problems;
    for (const std::string& path : TemplatesIn(content.program)) {
        if (std::ranges::count(assets, path) == 0) {
            problems.push_back(path + ".json is missing, which the program names");
        } else if (const auto asset = content.assets.Load<engine::Template>(path); asset && asset->Original()) {
            Within(path, problems, [&] { CheckScreen(*asset->Original(), problems); });
        }
    }
    return problems;
}

}  // namespace qa
