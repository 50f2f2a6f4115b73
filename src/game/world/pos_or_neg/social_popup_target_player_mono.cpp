#include "game/world/pos_or_neg/social_popup_target_player_mono.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "kit/foundation/texts/localised_text_label.h"

namespace world {

static const engine::Registered<SocialPopupTargetPlayerMono> s_socialPopupTargetPlayer;

void SocialPopupTargetPlayerMono::SetLabel(const std::string& key, const std::string& name) {
    m_descriptionLabel->LocaliseWithKey(key, {name});
}

void SocialPopupTargetPlayerMono::SetAvatar(std::shared_ptr<engine::Sprite> sprite) {
    m_avatarImage->SetSprite(sprite ? std::move(sprite) : m_fallbackAvatar);
}

void SocialPopupTargetPlayerMono::Describe(engine::Fields& f) {
    f("DescriptionLabel", m_descriptionLabel)("AvatarImage", m_avatarImage)("FallbackAvatar", m_fallbackAvatar);
}

}  // namespace world
