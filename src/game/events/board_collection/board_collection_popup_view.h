#pragma once

#include <map>

#include "engine/base/colour.h"
#include "game/events/board_collection/board_collection_event.h"
#include "game/events/ui/titled_event_popup.h"

namespace engine {
class Image;
}

namespace events {

class EventProgressBarWithRewards;

// The images that all popups of a board collection have. Each may be absent.
class FMBoardCollectionEventPopup : public FMTitledEventPopup {
public:
    engine::Ref<engine::Image> PanelImage, PanelBackingImage, TitleBannerImage, CloseButtonImage, TimerPanelImage;
    engine::Ref<engine::Image> FlavourImage, FlavourOverlayImage, ButtonBaseImage;

    void Describe(engine::Fields& f) override;
};

// Base of the popups' views. It shows the pictures that the event brings, and steps the bar of those popups that have one.
class FVBoardCollectionEventPopup : public FVTitledEventPopup<BoardCollectionEvent> {
public:
    explicit FVBoardCollectionEventPopup(FMBoardCollectionEventPopup& mono) : FVTitledEventPopup(mono), m_artMono(mono) {}

protected:
    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override;

    // Puts a picture of the event on an image. Without a picture the image gets its own back: the popup may have shown an event
    // before that brought one.
    void Wear(const engine::Ref<engine::Image>& image, std::shared_ptr<engine::Sprite> picture);
    static glm::vec4 BorderOf(const engine::Ref<engine::Image>& image);
    // Fills the bar by what the player hasn't seen yet, which then counts as seen.
    void StartProgressBar(EventProgressBarWithRewards& bar);
    bool IsProgressBarAnimating() const { return m_isProgressBarAnimating; }

private:
    void ConfigureVisualsFromGMCEvent();

    FMBoardCollectionEventPopup& m_artMono;
    std::map<const engine::Image*, std::pair<std::shared_ptr<engine::Sprite>, engine::Colour>> m_ownLooks;
    engine::Routine m_progressBarSequence;
    bool m_isProgressBarAnimating = false;
};

}  // namespace events
