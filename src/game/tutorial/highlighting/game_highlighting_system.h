#pragma once

#include <array>

#include "game/tutorial/highlighting/finder/object_finder_system.h"
#include "game/tutorial/highlighting/guides/ftue_arrow_service.h"
#include "game/tutorial/highlighting/guides/ftue_pointer_service.h"
#include "game/tutorial/highlighting/guides/ftue_tap_to_continue_service.h"
#include "game/tutorial/highlighting/guides/ftue_text_box_service.h"
#include "game/tutorial/highlighting/mask/screen_masking_service.h"
#include "kit/framework/services/service.h"

namespace tutorial {

// All that the tutorial puts on the screen: the darkening, the hand, arrows, texts and the area to tap.
class GameHighlightingSystem : public engine::Living, public framework::IService, public framework::IUpdateSubscriber {
public:
    GameHighlightingSystem(engine::Engine& engine, content::ContentAbstractionSystem& cas);

    // The app's highlighting; none in a scene that runs without the game.
    static engine::Maybe<GameHighlightingSystem> Find();

    tutorial::ObjectFinderSystem& ObjectFinderSystem() { return m_finder; }
    tutorial::ScreenMaskingService& ScreenMaskingService() { return m_masking; }
    FTUEPointerService& PointerService() { return m_pointer; }
    FTUEArrowService& ArrowService() { return m_arrows; }
    FTUETextBoxService& TextBoxService() { return m_textBoxes; }
    FTUETapToContinueService& TapToContinueService() { return m_tapToContinue; }

    // Whether the tutorial shows anything, or has a request that waits.
    bool Highlighting() const;

    engine::Maybe<HighlightingCanvasMono> CanvasMono() const { return m_canvas; }
    // Draws on the new canvas from now on, and no more on the one before.
    void RegisterCanvasMono(HighlightingCanvasMono& canvas) { SetCanvas(canvas); }
    void UnregisterCanvasMono(HighlightingCanvasMono& canvas);

    void Update() override;

private:
    void SetCanvas(engine::Maybe<HighlightingCanvasMono> canvas);

    tutorial::ObjectFinderSystem m_finder;
    tutorial::ScreenMaskingService m_masking;
    FTUEPointerService m_pointer;
    FTUEArrowService m_arrows;
    FTUETextBoxService m_textBoxes;
    FTUETapToContinueService m_tapToContinue;
    const std::array<IHighlightingService*, 6> m_services{&m_finder, &m_masking, &m_pointer, &m_arrows, &m_textBoxes, &m_tapToContinue};
    engine::Maybe<HighlightingCanvasMono> m_canvas;  // a canvas unregisters itself when it is destroyed
};

}  // namespace tutorial
