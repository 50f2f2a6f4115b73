/*
 * Maps a progress onto an angle between two limits, turns the needle there and plays a clip when
 * the needle lands on its start angle. SetProgress skips a repeated value, so a dial held at its
 * start does not replay the clip. Reset samples the clip at time 0 and leaves the needle and the
 * remembered progress as they are.
 */
#include "kit/presentation/hud_widgets/progress_dial_view.h"

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace presentation {

namespace {

const engine::Registered<ProgressDialView> s_progressDial;

}  // namespace

void ProgressDialView::Describe(engine::Fields& f) {
    f("MinAngle", m_minAngle)("MaxAngle", m_maxAngle)("NeedleTransform", m_needleTransform)("DeactivationAnimator", m_deactivationAnimator);
}

void ProgressDialView::SetProgress(float progress) {
    // The remembered value begins at 0, so a first call with 0 neither turns the needle nor plays
    // the clip.
    if (progress == m_progress) return;
    m_progress = progress;
    // The remainder keeps its sign, so the needle can turn either way: limits of 0 and 450 leave
    // 90, limits of 90 and -90 leave -180.
    const auto range = static_cast<float>((m_maxAngle - m_minAngle) % 360);
    const float angle = range * progress + static_cast<float>(m_minAngle);
    m_needleTransform->SetEuler({0, 0, angle});
    if (angle == static_cast<float>(m_minAngle) && m_deactivationAnimator) m_deactivationAnimator->Play();
}

void ProgressDialView::Reset() {
    if (m_deactivationAnimator && m_deactivationAnimator->DefaultClip()) {
        m_deactivationAnimator->Sample(m_deactivationAnimator->DefaultClip(), 0);
    }
}

}  // namespace presentation
