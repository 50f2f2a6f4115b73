#include "kit/presentation/widgets/passing_bubble.h"

#include "engine/animation/clip_player.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas_group.h"
#include "engine/scene/scene_object.h"

namespace presentation {

static const engine::Registered<PassingBubble> s_passingBubble;

void PassingBubble::EndAllIn(const engine::SceneObject& row) {
    for (PassingBubble* bubble : row.FindAllInChildren<PassingBubble>()) bubble->End();
}

void PassingBubble::End() {
    Object().Find<engine::ClipPlayer>()->Stop();
    Object().Find<engine::CanvasGroup>()->SetAlpha(0);
}

}  // namespace presentation
