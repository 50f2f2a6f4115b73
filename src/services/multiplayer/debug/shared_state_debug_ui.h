#pragma once

#include <memory>

#include "engine/scene/component.h"

namespace engine {
class Dropdown;
class Label;
class Template;
class TextField;
}  // namespace engine

namespace multiplayer {

class SharedStateService;

// Testers' screen for shared states: it opens channels, each with one kind of data.
class SharedStateDebugUi : public engine::Component {
public:
    void OnOpenChannel();
    void OnSetExpiry();

    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    void PopulateTypes();

    engine::Ref<engine::TextField> m_playerIdField, m_channelNameField, m_cacheExpirySeconds;
    engine::Ref<engine::Dropdown> m_typeDropdown;
    engine::Ref<engine::Label> m_gmPageLimit;
    engine::Shared<engine::Template> m_channelViewTemplate;
    engine::Ref<engine::SceneObject> m_channels;
    engine::Maybe<SharedStateService> m_sharedStateService;
};

}  // namespace multiplayer
