#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace content {
class ContentAbstractionSystem;
}
namespace engine {
class Animator;
class Image;
class Template;
}  // namespace engine
namespace presentation {
class SpriteAtlas;
}

namespace rewards {

// The root of a chest's template. Its animator begins in the state "RB_In".
class RewardChestMono : public engine::Component {
public:
    static constexpr const char* ClipHashShow = "RB_In";
    static constexpr const char* TriggerOpen = "Open";
    static constexpr const char* TriggerClaim = "Claim";

    float ChestPresentationDuration = 0;  // in seconds
    // Rewards that fade away instead of flying take these times.
    float RewardVisibleDuration = 0;
    float RewardFadeOutDuration = 0;

    // Lets the chest stand there without having come. Call it before the chest's first frame.
    void TriggerIdleAnimationUponStart() { m_triggerIdleUponStart = true; }
    bool IsEntering() const;
    void TriggerOpenAnimationIfRequired() { Trigger(TriggerOpen); }
    void TriggerClaimAnimationIfRequired() { Trigger(TriggerClaim); }

    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    void Trigger(const char* trigger);

    bool m_hasSeparateOpeningAnimation = false;
    engine::Ref<engine::Animator> m_animator;
    bool m_triggerIdleUponStart = false;
};

// A pouch of cards, whose pictures come from a skin.
class PouchRewardChestMono : public RewardChestMono {
public:
    // Puts the skin's pictures on. One that the atlas lacks stays as the template has it.
    void AssignSpritesFromAtlas(std::shared_ptr<const presentation::SpriteAtlas> atlas);
    // Shows the frame with this index of the pouch's opening. The clip of the opening calls this.
    void SwapToAnimatedFrame(int index);

    void Describe(engine::Fields& f) override;

protected:
    void OnDisabled() override { m_cachedSpriteAtlas.reset(); }

private:
    void Assign(const engine::Ref<engine::Image>& image, const std::string& key) const;

    engine::Ref<engine::Image> m_fullImage, m_boxBack, m_boxBase, m_animatedImage;
    std::shared_ptr<const presentation::SpriteAtlas> m_cachedSpriteAtlas;
};

// A chest that a popup can show.
struct RewardChest {
    std::string ChestType;
    engine::Shared<engine::Template> ChestMono;

    // A copy of the first chest of that type; none, with a warning, when there is no such type.
    static engine::Maybe<RewardChestMono> Create(const engine::List<RewardChest>& chests, const std::string& type,
                                                 engine::SceneObject& parent);

    void Describe(engine::Fields& f);
};

class RewardChestSkinProvider {
public:
    static constexpr const char* k_fallbackName = "PouchFallback";

    explicit RewardChestSkinProvider(content::ContentAbstractionSystem& cas) : m_cas(cas) {}

    // The pictures of a skin, or else of the fallback; none when neither is there.
    std::shared_ptr<presentation::SpriteAtlas> TryGetSkinSpriteAtlas(const std::string& skinName,
                                                                     const std::string& fallback = k_fallbackName) const;

private:
    content::ContentAbstractionSystem& m_cas;
};

}  // namespace rewards
