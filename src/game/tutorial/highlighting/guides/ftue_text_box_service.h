#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/draw/canvas.h"
#include "game/tutorial/highlighting/highlighting_service.h"
#include "kit/content/tree/cask.h"

namespace engine {
class Sprite;
}

namespace tutorial {

class FTUETextBoxMono;

// Shows one text box at a time. A new one sends the old one away; only one can wait meanwhile.
class FTUETextBoxService : public IHighlightingService {
public:
    struct Request {
        std::string TextOrLocalisationKey;
        std::string ControllerTextOrLocalisationKey;
        bool TextIsDynamic = false;  // the text isn't a key, but is shown as it is
        std::string CharacterKey;
        std::string StyleKey;
        glm::vec2 Position{0};  // in shares of the canvas
        bool ShowPrompt = false;
        // the space that the canvas takes on while the box shows; none leaves it as it is
        std::optional<engine::CanvasSpace> CanvasRenderMode;
    };
    using RequestPtr = std::shared_ptr<const Request>;

    explicit FTUETextBoxService(content::ContentAbstractionSystem& cas) : m_portraits(cas) {}

    // Shows the box, or has it wait until the present one has gone. A request while another one waits is an error. A box whose
    // portrait is missing waits until it is removed.
    void RequestTextBox(RequestPtr request);
    void RemoveTextBox(const RequestPtr& request);
    // Dismisses the box that is shown; one that waits stays.
    void ClearTextBoxRequests() { DismissActive(); }

    static std::string GetSpritePath(const std::string& characterKey) { return "FTUE/CHARACTERS/" + characterKey + ".png"; }

    void Update() override { TryPresentPending(); }
    // Drops all boxes: what was said in one scene isn't carried into the next.
    void OnCanvasMonoChanged(engine::Maybe<HighlightingCanvasMono> canvas) override;
    bool Highlighting() const override { return m_active || m_pending; }

private:
    enum class TextBoxStateEnum { Dismissed, Presenting, Presented, Dismissing };

    void TryPresentPending();
    void PresentPending();
    void OnPresented();
    void DismissActive();
    void OnDismissed();

    content::CASK m_portraits;
    engine::Maybe<HighlightingCanvasMono> m_canvas;
    RequestPtr m_pending, m_active;
    std::shared_ptr<engine::Sprite> m_pendingPortrait;
    engine::Ref<FTUETextBoxMono> m_activeBox;
    TextBoxStateEnum m_state = TextBoxStateEnum::Dismissed;
    bool m_isDismissPending = false;
    engine::CanvasSpace m_renderModeToRestore{};
};

}  // namespace tutorial
