#include "engine/ui/safe_area.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<SafeArea> s_safeArea;

void SafeArea::OnUpdate() {
    const Screen& screen = GetEngine().GetScreen();
    const glm::vec2 size(screen.Size());
    const Rect safe = screen.SafeArea();
    RectPlacement placement = Object().Placement();
    placement.anchorMin = safe.min / size;
    placement.anchorMax = safe.max / size;
    placement.anchoredPosition = placement.sizeDelta = glm::vec2(0);
    if (placement != Object().Placement()) Object().SetPlacement(placement);
}

}  // namespace engine
