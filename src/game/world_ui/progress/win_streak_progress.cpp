/*
 * Shows the picture of one win streak tier and hides the others.
 */
#include "game/world_ui/progress/win_streak_progress.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace world_ui {

static const engine::Registered<WinStreakProgressMono> s_winStreakProgress;

void WinStreakProgressMono::Describe(engine::Fields& f) { f("TierObjects", TierObjects); }

void WinStreakProgressView::SetTier(int tier) {
    int index = 0;
    // A tier outside the list, such as 3 with three pictures, hides them all.
    for (const auto& picture : m_mono->TierObjects) picture->SetActive(index++ == tier);
}

}  // namespace world_ui
