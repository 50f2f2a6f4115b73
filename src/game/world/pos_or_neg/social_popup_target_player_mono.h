#pragma once

#include <memory>
#include <string>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine
namespace foundation {
class LocalisedTextLabel;
}

namespace world {

// The other player of a deal: a face, and a sentence with their name.
class SocialPopupTargetPlayerMono : public engine::Component {
public:
    void SetLabel(const std::string& key, const std::string& name);
    void SetAvatar(std::shared_ptr<engine::Sprite> sprite);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_descriptionLabel;
    engine::Ref<engine::Image> m_avatarImage;
    engine::Shared<engine::Sprite> m_fallbackAvatar;
};

}  // namespace world
