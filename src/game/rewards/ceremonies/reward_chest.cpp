#include "game/rewards/ceremonies/reward_chest.h"

#include <algorithm>
#include <utility>

#include "engine/animation/animator.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/scene/stage.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/presentation/atlases/sprite_atlas.h"

namespace rewards {

namespace {

const engine::Registered<RewardChestMono> s_rewardChest;
const engine::Registered<PouchRewardChestMono> s_pouchRewardChest;

constexpr float k_secondsPastEntry = 0.1f;

}  // namespace

void RewardChestMono::Describe(engine::Fields& f) {
    f("ChestPresentationDuration", ChestPresentationDuration)("RewardVisibleDuration", RewardVisibleDuration);
    f("RewardFadeOutDuration", RewardFadeOutDuration)("HasSeparateOpeningAnimation", m_hasSeparateOpeningAnimation)("Animator", m_animator);
}

void RewardChestMono::OnStarted() {
    if (m_triggerIdleUponStart && m_animator) m_animator->Advance(ChestPresentationDuration + k_secondsPastEntry);
}

bool RewardChestMono::IsEntering() const { return m_animator && m_animator->CurrentState() == ClipHashShow; }

void RewardChestMono::Trigger(const char* trigger) {
    if (m_hasSeparateOpeningAnimation && m_animator) m_animator->SetTrigger(trigger);
}

void PouchRewardChestMono::Describe(engine::Fields& f) {
    RewardChestMono::Describe(f);
    f("FullImage", m_fullImage)("BoxBack", m_boxBack)("BoxBase", m_boxBase)("AnimatedImage", m_animatedImage);
    f("SwapToAnimatedFrame", &PouchRewardChestMono::SwapToAnimatedFrame);
}

void PouchRewardChestMono::AssignSpritesFromAtlas(std::shared_ptr<const presentation::SpriteAtlas> atlas) {
    m_cachedSpriteAtlas = std::move(atlas);
    Assign(m_fullImage, "Full");
    Assign(m_boxBack, "BoxBack");
    Assign(m_boxBase, "BoxBase");
    SwapToAnimatedFrame(0);
}

void PouchRewardChestMono::SwapToAnimatedFrame(int index) { Assign(m_animatedImage, "OpenAnimationFrame" + std::to_string(index)); }

void PouchRewardChestMono::Assign(const engine::Ref<engine::Image>& image, const std::string& key) const {
    if (!image || !m_cachedSpriteAtlas) return;
    if (const auto sprite = m_cachedSpriteAtlas->TryGet(key)) image->SetSprite(*sprite);
}

void RewardChest::Describe(engine::Fields& f) { f("ChestType", ChestType)("ChestMono", ChestMono); }

engine::Maybe<RewardChestMono> RewardChest::Create(const engine::List<RewardChest>& chests, const std::string& type,
                                                   engine::SceneObject& parent) {
    const auto chest = std::ranges::find(chests, type, &RewardChest::ChestType);
    if (chest != chests.end()) return parent.GetStage().Create(*chest->ChestMono, &parent).Find<RewardChestMono>();
    foundation::LogUtils::WarningLog("Chest type " + type + " not configured in FMReward mono");
    return {};
}

std::shared_ptr<presentation::SpriteAtlas> RewardChestSkinProvider::TryGetSkinSpriteAtlas(const std::string& skinName,
                                                                                          const std::string& fallback) const {
    for (const std::string& name : {skinName, fallback}) {
        const std::string path = "FEATURES/REWARDCHESTS/" + name + ".asset";
        if (m_cas.CanLoadResourceAsAsset(path)) return m_cas.LoadAsset<presentation::SpriteAtlas>(path);
    }
    return {};
}

}  // namespace rewards
