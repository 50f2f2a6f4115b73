#pragma once

#include <string>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Label;
}

namespace presentation {

class GameLocalisationService;

// Keeps a label of the game's world, such as a building's name, in the current language. A second key helps out where the first
// one has no text.
class LocalisedRichText : public engine::Component {
public:
    void SetLocaKey(std::string locaKey, std::string defaultLocaKey);
    void UpdateLocale();
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override { UpdateLocale(); }

private:
    // The app's localisation service; from the first call on the text follows the language.
    GameLocalisationService* LocalisationService();

    engine::Ref<engine::Label> m_text;
    std::string m_locaKey;
    std::string m_defaultLocaKey;
    engine::Ref<GameLocalisationService> m_localisationService;
};

}  // namespace presentation
