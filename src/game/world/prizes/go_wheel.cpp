#include "game/world/prizes/go_wheel.h"

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "kit/framework/widgets/scene_widgets.h"
#include "kit/presentation/hud_widgets/spinning_wheel_mono.h"

namespace world {

void FMGoWheelBase::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("SpinButton", SpinButton)("RendererColourGroup", m_rendererColourGroup)("SpinningWheelMono", m_spinningWheelMono);
    f("BlurGraphicAnimation", m_blurGraphicAnimation)("SpinDuration", m_spinDuration);
}

engine::Routine FMGoWheelBase::Spin(int numberSpins, engine::ClipPlayer& selectedAnimation) {
    m_spinningWheelMono->Spin(numberSpins, m_spinDuration);
    m_blurGraphicAnimation->Play();
    while (m_spinningWheelMono->IsAnimating()) co_yield engine::k_nextFrame;

    m_selectedAnimation = selectedAnimation;
    selectedAnimation.Object().SetActive(true);
    selectedAnimation.Play();
}

void FMGoWheelBase::ResetWheel() {
    m_spinningWheelMono->Reset();
    if (m_selectedAnimation) m_selectedAnimation->Object().SetActive(false);
}

void FMGoWheelBase::ApplyColours() {
    if (m_rendererColourGroup) m_rendererColourGroup->Apply();
}

}  // namespace world
