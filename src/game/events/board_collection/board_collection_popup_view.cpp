#include "game/events/board_collection/board_collection_popup_view.h"

#include "engine/data/fields.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "game/events/ui/event_progress_bar.h"
#include "kit/presentation/hud_widgets/progress_bar_mono.h"

namespace events {

void FMBoardCollectionEventPopup::Describe(engine::Fields& f) {
    FMTitledEventPopup::Describe(f);
    f("PanelImage", PanelImage)("PanelBackingImage", PanelBackingImage)("TitleBannerImage", TitleBannerImage);
    f("CloseButtonImage", CloseButtonImage)("TimerPanelImage", TimerPanelImage)("FlavourImage", FlavourImage);
    f("FlavourOverlayImage", FlavourOverlayImage)("ButtonBaseImage", ButtonBaseImage);
}

void FVBoardCollectionEventPopup::Wear(const engine::Ref<engine::Image>& image, std::shared_ptr<engine::Sprite> picture) {
    if (!image) return;
    const auto& [sprite, colour] = m_ownLooks.try_emplace(image.Get(), image->GetSprite(), image->GetColour()).first->second;
    // The event's picture is shown in its own colours, while the template may tint the white shape that it replaces.
    image->SetColour(picture ? engine::Colour{1, 1, 1, colour.a} : colour);
    image->SetSprite(picture ? std::move(picture) : sprite);
}

glm::vec4 FVBoardCollectionEventPopup::BorderOf(const engine::Ref<engine::Image>& image) {
    return image && image->GetSprite() ? image->GetSprite()->Border() : glm::vec4(0);
}

void FVBoardCollectionEventPopup::StateEntry_Presenting() {
    FVTitledEventPopup::StateEntry_Presenting();
    ConfigureVisualsFromGMCEvent();
}

void FVBoardCollectionEventPopup::ConfigureVisualsFromGMCEvent() {
    const BoardCollectionEventComponentProxy& art = m_event->ComponentProxyEvent();
    const FMBoardCollectionEventPopup& mono = m_artMono;
    Wear(mono.PanelImage, art.TryGetPopupPanelImage(BorderOf(mono.PanelImage)));
    Wear(mono.FlavourImage, art.TryGetPopupFlavourImage());
    Wear(mono.FlavourOverlayImage, art.TryGetPopupFlavourOverlayImage(BorderOf(mono.FlavourOverlayImage)));
    Wear(mono.ButtonBaseImage, art.TryGetPopupButtonBaseImage(BorderOf(mono.ButtonBaseImage)));
    Wear(mono.TimerPanelImage, art.TryGetPopupTimerPanelImage(BorderOf(mono.TimerPanelImage)));
    Wear(mono.CloseButtonImage, art.TryGetPopupCloseButtonImage());
    Wear(mono.TitleBannerImage, art.TryGetPopupTitleBannerImage());
    Wear(mono.PanelBackingImage, art.TryGetPopupPanelBackingImage(BorderOf(mono.PanelBackingImage)));
}

void FVBoardCollectionEventPopup::StartProgressBar(EventProgressBarWithRewards& bar) {
    bar.Initialise(*m_event, *m_services->localisationService, m_event->ProgressRewardsModule());
    m_progressBarSequence = bar.StartAnimationIfRequired();
    m_isProgressBarAnimating = true;
    m_event->TryConsumeProgressChangeMessage();

    const BoardCollectionEventComponentProxy& art = m_event->ComponentProxyEvent();
    const presentation::ProgressBarMono& images = bar.ProgressBar();
    Wear(images.FillImage(), art.TryGetProgressBarFillImage(BorderOf(images.FillImage())));
    Wear(images.BackgroundImage(), art.TryGetProgressBarBackgroundImage(BorderOf(images.BackgroundImage())));
    Wear(bar.EventTokenImage(), art.TryGetProgressBarEventTokenImage());
}

void FVBoardCollectionEventPopup::StateUpdate_Interactive() {
    m_isProgressBarAnimating = m_progressBarSequence.Step();
    FVTitledEventPopup::StateUpdate_Interactive();
}

}  // namespace events
