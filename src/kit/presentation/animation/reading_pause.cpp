#include "kit/presentation/animation/reading_pause.h"

#include <algorithm>

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "kit/framework/flow/flow_input.h"

namespace presentation {

static const engine::Registered<ReadingPause> s_readingPause;

void ReadingPause::Describe(engine::Fields& f) { f("StayUntilRead", &ReadingPause::StayUntilRead); }

void ReadingPause::StayUntilRead() {
    const auto isSeen = [](const auto* part) { return part->Object().IsActiveInHierarchy(); };
    // One with a button of its own stays anyway. What explains itself when it is tapped, such as a reward, is none.
    if (std::ranges::any_of(Object().FindAllInChildren<framework::FIButton>(), isSeen) || m_isHurried) return;

    // A Chinese letter says as much as two Latin ones, and is as wide.
    constexpr float k_emPerSecond = 12;
    float em = 0;
    for (const auto* label : Object().FindAllInChildren<engine::Label>()) {
        if (isSeen(label)) em += label->PreferredSize().x / label->FontSize();
    }
    const auto player = Object().Find<engine::ClipPlayer>();
    m_slowed = player->Playback(player->DefaultClip()->Name()).Get();
    const float secondsLeft = m_slowed->GetClip().Length() - m_slowed->time;
    m_slowed->speed = std::min(1.f, secondsLeft * k_emPerSecond / em);
}

void ReadingPause::OnUpdate() {
    if (!GetEngine().GetInput().DidPrimaryGoDown()) return;
    m_isHurried = true;
    if (m_slowed) m_slowed->speed = 1;
}

}  // namespace presentation
