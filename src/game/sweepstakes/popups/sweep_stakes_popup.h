#pragma once

#include "game/framework/world_scene_services.h"
#include "game/shop/buying/purchase_popups.h"
#include "game/sweepstakes/theme/sweep_stake_view_theme_painter.h"
#include "rules/analytics/signals/event_signals.h"

namespace sweepstakes {

class SweepStakeService;
class SweepStakesAccountData;

// What the sweepstakes' screens work with. They all stand in the board's scene.
using ISweepStakeServicesPackage = world::WorldSceneServices;

// The border of the sprite that the image shows; zero when it shows none.
glm::vec4 BorderOf(const engine::Ref<engine::Image>& image);

// Base of the templates of the sweepstakes' popups, which start from "SweepStake/Popups/Popup". Any part may be missing.
class FMSweepStakesPopup : public shop::FMShopScreen, public ISweepStakeThemableView {
public:
    engine::Ref<engine::Image> PopupBaseImage, TitleBannerImage, CloseButtonImage, SweepStakesPopupPanelImage, FlavourImage;
    engine::List<engine::Ref<engine::Image>> ButtonBaseInsetImages;
    engine::Ref<foundation::LocalisedTextLabel> TitleText;

    // Wears the event's frame: all but the flavour and the title, which each popup picks for itself.
    void ApplyFrame(const SweepStakeEventComponentProxy& theme);
    void SetCloseButtonImage(const SpritePtr& sprite) override { Wear(CloseButtonImage, sprite); }
    void SetTitleBannerImage(const SpritePtr& sprite) override { Wear(TitleBannerImage, sprite); }
    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Base of the views of the sweepstakes' popups. It wears the event's theme from when it is presented, and follows the event until it is
// dismissed.
class FVSweepStakesPopup : public framework::FVAnimatedArbitratedUI<FMSweepStakesPopup, ISweepStakeServicesPackage> {
public:
    explicit FVSweepStakesPopup(FMSweepStakesPopup& mono) : FVAnimatedArbitratedUI(mono), m_popupMono(mono) {}

protected:
    // The event whose theme the popup begins with: the active one.
    virtual engine::Maybe<SweepStakeCompositeEvent> EventToShow() const;
    virtual void ApplyTheme(const SweepStakeEventComponentProxy& theme) { m_popupMono.ApplyFrame(theme); }
    virtual void OnEventChanged(SweepStakeCompositeEvent& event);

    void StateEntry_Presenting() override;
    void StateEntry_Dismissing() override;

    SweepStakeService& Sweepstakes() const;
    engine::DateTime Now() const;
    std::string TextOf(std::string_view key) const;
    // The time that is left, never below zero: in the default format, and in the short one.
    std::string TimeUntil(engine::DateTime time) const;
    std::string ShortTimeUntil(engine::DateTime time) const;

private:
    FMSweepStakesPopup& m_popupMono;
};

// Base of the sweepstakes' states.
class FSSweepStakesBase : public framework::Closable<framework::FSServicedBase<ISweepStakeServicesPackage>> {
protected:
    using Closable::Closable;
    using IFlowMessage = framework::IFlowMessage;
    using ProcessResult = IFlowMessage::ProcessResult;

    SweepStakeService& Sweepstakes() const;
    SweepStakesAccountData& AccountData() const;
    engine::DateTime Now() const;
    // Whether this time of the event is past. It isn't while the partner is asked, who may have put it off.
    bool IsOver(std::optional<engine::DateTime> time) const;
    // Whether the event as a whole is over. While the partner is asked, only an event that isn't there counts as over.
    bool IsEventOver() const;
    bool IsOnline() const;
    // Sends a message to the state itself, which handles it in this update if the base's update comes afterwards.
    void Queue(std::string message);
    void ReportInteraction(analytics::EventInteractionContext context, std::string outcome = {}) const;
    // Opens the main document of the event's terms when the player has tapped a link with one of these ids. Returns true for a tap
    // on any link.
    bool FollowLink(const IFlowMessage& message, std::initializer_list<std::string_view> linkIds) const;
    // Opens a page in the browser.
    void OpenPage(const std::string& url) const;
};

}  // namespace sweepstakes
