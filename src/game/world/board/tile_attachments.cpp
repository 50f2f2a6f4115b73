#include "game/world/board/tile_attachments.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace world {

static const engine::Registered<RewardPackTileAttachmentMono> s_rewardPackTileAttachmentMono;

void BaseTileAttachmentMono::Show() {
    if (std::exchange(m_hidden, false)) PlayAnimation("Show");
}

void BaseTileAttachmentMono::Hide() {
    if (!std::exchange(m_hidden, true)) PlayAnimation("Hide");
}

void BaseTileAttachmentMono::PlayAnimation(std::string_view animationName) {
    if (m_animationFSM) m_animationFSM->GoToState(animationName);
}

bool BaseTileAttachmentMono::IsAnimationPlaying() const { return m_animationFSM && m_animationFSM->IsPlaying(); }

void BaseTileAttachmentMono::Describe(engine::Fields& f) { f("AnimationFSM", m_animationFSM); }

void RewardPackTileAttachmentMono::Describe(engine::Fields& f) {
    BaseTileAttachmentMono::Describe(f);
    f("FocusTransform", m_focusTransform)("FocusPositionOffset", FocusPositionOffset)("TweenSpecification", TweenSpecification);
}

void TileAttachmentSystem::InitialiseAttachmentsAtTile(board::TilePresenter& presenter, board::ITileView& view,
                                                       const board::ITileInfo& info) {
    for (ITileAttachmentManager* manager : m_tileAttachmentManagers) manager->InitialiseAttachmentsAtTile(presenter, view, info);
}

void TileAttachmentSystem::TellAll(void (ITileAttachmentManager::*call)()) {
    for (ITileAttachmentManager* manager : m_tileAttachmentManagers) (manager->*call)();
}

}  // namespace world
