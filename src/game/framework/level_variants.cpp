#include "game/framework/level_variants.h"

#include "engine/animation/clip_player.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/currency_stream/inventory_stream_destination_mono.h"
#include "rules/account/progress/end_of_content_state_provider.h"

namespace framework {

namespace {

const engine::Registered<MatchGameLevelVariantEnablerMono> s_enabler;
const engine::Registered<MatchLevelButtonMono> s_levelButton;

}  // namespace

void MatchGameLevelVariantEnablerMono::Describe(engine::Fields& f) {
    f("SupportedDifficulties", m_supportedDifficulties)("DestroyOnRejection", m_destroyOnRejection);
}

bool MatchGameLevelVariantEnablerMono::IsCompatible(const match_scene::LevelParameters& level,
                                                    const account::IEndOfContentStateProvider&) const {
    return match_scene::Contains(m_supportedDifficulties, level.difficulty);
}

void MatchGameLevelVariantEnablerMono::OnSelected() { Object().SetActive(true); }

void MatchGameLevelVariantEnablerMono::OnRejected() {
    if (m_destroyOnRejection) {
        Object().Destroy();
    } else {
        Object().SetActive(false);
    }
}

void MatchLevelButtonMono::Describe(engine::Fields& f) {
    MatchGameLevelVariantEnablerMono::Describe(f);
    f("Animation", m_animation)("InventoryStreamDestinationMono", m_inventoryStreamDestinationMono);
    f("IsEndOfContentVariant", m_isEndOfContentVariant)("ActiveView", m_activeView)("InactiveView", m_inactiveView);
    f("LevelNumberText", m_levelNumberText);
}

engine::Maybe<foundation::LocalisedTextLabel> MatchLevelButtonMono::LevelNumberText() const { return m_levelNumberText.Get(); }

bool MatchLevelButtonMono::IsCompatible(const match_scene::LevelParameters& level,
                                        const account::IEndOfContentStateProvider& endOfContent) const {
    const bool isAtEnd = endOfContent.IsInEndOfContent() || endOfContent.IsPlayerParticipatingInEndOfContent();
    return isAtEnd == m_isEndOfContentVariant && MatchGameLevelVariantEnablerMono::IsCompatible(level, endOfContent);
}

void MatchLevelButtonMono::OnSelected() {
    MatchGameLevelVariantEnablerMono::OnSelected();
    m_inventoryStreamDestinationMono->SetStreamTweenLandedAnimator(m_animation.Get());
}

void MatchLevelButtonMono::SetState(bool isActive) {
    if (m_activeView) m_activeView->SetActive(isActive);
    if (m_inactiveView) m_inactiveView->SetActive(!isActive);
}

}  // namespace framework
