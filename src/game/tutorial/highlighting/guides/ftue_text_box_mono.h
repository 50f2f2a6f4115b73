#pragma once

#include <functional>
#include <glm/vec2.hpp>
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

namespace presentation {
class AnimationFSMMono;
}

namespace tutorial {

// A box in which somebody says a sentence to the player.
class FTUETextBoxMono : public engine::Component {
public:
    using Callback = std::function<void()>;

    const std::string& StyleKey() const { return m_style; }

    // The text is a key, unless it is dynamic. The one for a game controller is kept, and not shown.
    void SetText(const std::string& text, std::string controllerText, bool dynamic);
    const std::string& ControllerText() const { return m_controllerText; }
    void SetCharacterSprite(std::shared_ptr<engine::Sprite> sprite);
    // The position is in shares of the canvas.
    void SetPosition(glm::vec2 position);
    void ShowPrompt(bool show);

    virtual void Present(Callback onPresented) = 0;
    virtual void Dismiss(Callback onDismissed) = 0;
    // Hides the box at once.
    virtual void Reset() = 0;

    void Describe(engine::Fields& f) override;

private:
    std::string m_style;
    engine::Ref<foundation::LocalisedTextLabel> m_textLabel;
    engine::Ref<engine::Image> m_characterImage;
    engine::Ref<engine::SceneObject> m_prompt;
    std::string m_controllerText;
};

class FTUEInstantTextBoxMono : public FTUETextBoxMono {
public:
    void Present(Callback onPresented) override;
    void Dismiss(Callback onDismissed) override;
    void Reset() override;
};

class FTUEAnimatedTextBoxMono : public FTUETextBoxMono, public engine::IUpdated {
public:
    enum class StateEnum { Dismissed, Presenting, Presented, Dismissing };

    StateEnum State() const { return m_state; }
    void Present(Callback onPresented) override;
    // Takes the box away. One that is still coming in counts as presented first.
    void Dismiss(Callback onDismissed) override;
    void Reset() override;

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::AnimationFSMMono> m_animation;
    std::string m_presentState = "Present", m_idleState = "Idle", m_dismissState = "Dismiss";
    StateEnum m_state = StateEnum::Dismissed;
    Callback m_onPresented, m_onDismissed;
};

}  // namespace tutorial
