#include "game/sweepstakes/theme/sweep_stake_view_theme_painter.h"

#include "engine/draw/image.h"
#include "game/shop/cards/shop_item_monos.h"
#include "game/sweepstakes/event/event_provider.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "kit/foundation/texts/localised_text_label.h"

namespace sweepstakes {

engine::Maybe<const SweepStakeEventComponentProxy> ThemeOf(engine::Maybe<const SweepStakeCompositeEvent> event) {
    return event ? event->TryGetComponentProxy().Get() : nullptr;
}

void Wear(const engine::Ref<engine::Image>& image, SpritePtr sprite) { shop::TryReskin(image, std::move(sprite)); }

void Wear(const engine::Ref<foundation::LocalisedTextLabel>& label, const std::string& text) {
    if (!text.empty()) shop::TryReskin(label, text);
}

void SweepStakeViewThemePainter::Paint(ISweepStakeThemableView& view) const {
    if (const auto theme = ThemeOf(m_eventProvider.TryGetActiveCachedCompositeEvent())) Paint(*theme, view);
}

void SweepStakeViewThemePainter::Paint(const SweepStakeEventComponentProxy& proxy, ISweepStakeThemableView& view) {
    using View = ISweepStakeThemableView;
    const auto image = [&view](void (View::*set)(const SpritePtr&), const SpritePtr& sprite) {
        if (sprite) (view.*set)(sprite);
    };
    const auto text = [&view](void (View::*set)(const std::string&), const std::string& words) {
        if (!words.empty()) (view.*set)(words);
    };
    image(&View::SetFlavourImage, proxy.TryGetEventIntroductionFlavourImage());
    image(&View::SetTitleBannerImage, proxy.TryGetTitleBannerImage());
    image(&View::SetTokenImage, proxy.TryGetTokenImage());
    image(&View::SetBoardImage, proxy.TryGetParcelloBoardImage());
    image(&View::SetScreenBackgroundImage, proxy.TryGetMainScreenBackgroundImage());
    image(&View::SetHeaderPanelImage, proxy.TryGetHeaderPanelImage());
    image(&View::SetHeaderPanelStretcherImage, proxy.TryGetHeaderPanelStretcherImage());
    image(&View::SetTabPanelImage, proxy.TryGetTabPanelImage());
    image(&View::SetCloseButtonImage, proxy.TryGetCloseButtonImage());
    image(&View::SetPrizeRibbonImage, proxy.TryGetGenericThemePrizeRibbonImage());
    text(&View::SetTitleText, proxy.PPTitle());
    text(&View::SetGraceMessage1Text, proxy.PPGraceMessage1());
    text(&View::SetGraceTimerLabelText, proxy.PPPlayDisable());
}

}  // namespace sweepstakes
