#pragma once

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/date_time.h"
#include "engine/base/routine.h"
#include "engine/data/value.h"
#include "game/events/core/event_resource_cache.h"
#include "services/events/event.h"

namespace sweepstakes {

using SpritePtr = std::shared_ptr<engine::Sprite>;

// Says which of an event's texts and assets the sweepstakes wear where. All of it is optional.
struct SweepStakeEventComponentView : events::EventComponent {
    static constexpr const char* typeAndVersion = "sweep-stake-event-view-v1";

    struct DataModel {
        engine::Value members;

        // The id of a text or an asset; empty when the member is missing.
        std::string IdOf(std::string_view member) const;
        // The end of the time of grace in seconds since 1970; 0 or less for none.
        std::int64_t GraceOneEndSeconds() const;
    };
    DataModel data;

    std::string GetTypeAndVersion() const override { return typeAndVersion; }
    void Describe(engine::Fields& f) override;
};

// Look up which of eight frames a place in the list of prizes has, and the path of a frame's image. Both return an empty text for
// none.
struct SweepStakeEventComponentViewDataUtils {
    static std::string TryGetPrizeEntryFrameImage(const SweepStakeEventComponentView::DataModel& data, int index);
    static std::string TryConvertPrizeEntryImageNameToImagePath(const SweepStakeEventComponentView::DataModel& data, std::string_view name);
};

// The texts and pictures of a sweepstakes. What the event lacks is an empty text or no picture, and screens then keep their own.
class SweepStakeEventComponentProxy : public events::EventResourceCacheUser {
public:
    using EventResourceCacheUser::EventResourceCacheUser;

    std::string EventName() const { return Text("eventNameRel"); }
    std::string TokenName() const { return Text("tokenNameRel"); }
    std::string PPTitle() const { return Text("ppTitleRel"); }
    std::string PPStartDescription() const { return Text("ppStartDescriptionRel"); }
    std::string PPEndDescription() const { return Text("ppEndDescriptionRel"); }
    std::string PPEndDescription2() const { return Text("ppEndDescription2Rel"); }
    std::string PPPlayDisable() const { return Text("ppPlayDisableRel"); }
    std::string PPGraceMessage1() const { return Text("ppGraceMessage1Rel"); }
    std::string PPEventCurrency() const { return Text("ppEventCurrencyRel"); }
    std::string PPEventCurrencySingle() const { return Text("ppEventCurrencySingleRel"); }
    std::string PPMoreTickets() const { return Text("ppMoreTicketsRel"); }
    std::string PPAMOEText() const { return Text("ppAMOETextRel"); }
    std::string PPAMOECooldownText() const { return Text("ppAMOECooldownTextRel"); }
    std::string PPBonusTickets() const { return Text("ppBonusTicketsRel"); }
    std::string PPBonusTickets1() const { return Text("ppBonusTickets1Rel"); }
    std::string PPBonusTickets2() const { return Text("ppBonusTickets2Rel"); }
    std::string PPBonusTickets3() const { return Text("ppBonusTickets3Rel"); }
    std::string PPOutOfTicketsDescription() const { return Text("ppOutOfTicketsDescriptionRel"); }
    std::string PPInfo1() const { return Text("ppInfo1Rel"); }
    std::string PPInfo2() const { return Text("ppInfo2Rel"); }
    std::string PPInfo3() const { return Text("ppInfo3Rel"); }
    std::string PPInfo4() const { return Text("ppInfo4Rel"); }
    std::string PPSubTitle() const { return Text("ppSubTitleRel"); }
    std::string PPComingSoonDescription() const { return Text("ppComingSoonDescriptionRel"); }
    std::string PPAlreadyClaimed() const { return Text("ppAlreadyClaimedRel"); }
    std::string PPFreeTicketsTitle() const { return Text("ppFreeTicketsTitleRel"); }
    std::string PPFreeTicketsMore() const { return Text("ppFreeTicketsMoreRel"); }
    std::string PPAMOELabel() const { return Text("ppAMOELabelRel"); }
    std::string PPFreeTicketLabel() const { return Text("ppFreeTicketLabelRel"); }
    std::string PPMainReward() const { return Text("ppMainRewardRel"); }
    std::string PPNotificationStart() const { return Text("ppNotificationStartRel"); }
    std::string PPNotificationStartNoemoji() const { return Text("ppNotificationStartNoemojiRel"); }
    std::string PPNotificationEnd() const { return Text("ppNotificationEndRel"); }
    std::string PPNotificationEndNoemoji() const { return Text("ppNotificationEndNoemojiRel"); }
    std::string PPNotificationGrace1() const { return Text("ppNotificationGrace1Rel"); }
    std::string PPNotificationGrace1Noemoji() const { return Text("ppNotificationGrace1NoemojiRel"); }
    std::string PPNotificationGrace2() const { return Text("ppNotificationGrace2Rel"); }
    std::string PPNotificationGrace2Noemoji() const { return Text("ppNotificationGrace2NoemojiRel"); }
    std::string PPTermsButton() const { return Text("ppTermsButtonRel"); }
    std::string PPNotificationSaturday1NoEmoji() const { return Text("ppNotificationSaturday1NoEmojiRel"); }
    std::string PPNotificationSaturday2NoEmoji() const { return Text("ppNotificationSaturday2NoEmojiRel"); }
    std::string PPNotificationSaturday1() const { return Text("ppNotificationSaturday1Rel"); }
    std::string PPNotificationSaturday2() const { return Text("ppNotificationSaturday2Rel"); }
    std::string PPGrace1NudgeNotification() const { return Text("ppGrace1NudgeNotificationRel"); }

    SpritePtr TryGetTokenImage() const { return Image("tokenImageRel"); }
    SpritePtr TryGetMedallionBackingImage() const { return Image("medallionBackingImageRel"); }
    SpritePtr TryGetMedallionTokenBackingImage() const { return Image("medallionTokenBackingImageRel"); }
    SpritePtr TryGetMedallionLabelImage() const { return Image("medallionLabelImageRel"); }
    SpritePtr TryGetParcelloBoardImage() const { return Image("parcelloBoardImageRel"); }
    SpritePtr TryGetMainScreenBackgroundImage() const { return Image("mainScreenBackgroundImageRel"); }
    SpritePtr TryGetShopOfferFlavourImage() const { return Image("shopOfferFlavourImageRel"); }
    SpritePtr TryGetEventIntroductionFlavourImage() const { return Image("eventIntroductionFlavourImageRel"); }
    SpritePtr TryGetSignInFlavourImage() const { return Image("signInFlavourImageRel"); }
    SpritePtr TryGetOutOfTicketsImage() const { return Image("outOfTicketsImageRel"); }
    SpritePtr TryGetIAPOfferPopupImage() const { return Image("iapOfferPopupImageRel"); }
    SpritePtr TryGetEventEndedFlavourImage() const { return Image("eventEndedFlavourImageRel"); }
    SpritePtr TryGetTitleBannerImage() const { return Image("titleBannerImageRel"); }
    SpritePtr TryGetHeaderPanelImage() const { return Image("headerPanelImageRel"); }
    SpritePtr TryGetHeaderPanelStretcherImage() const { return Image("headerPanelStretcherImageRel"); }
    SpritePtr TryGetCloseButtonImage() const { return Image("closeButtonImageRel"); }
    SpritePtr TryGetTabPanelImage() const { return Image("tabPanelImageRel"); }
    SpritePtr TryGetRewardPanelImage() const { return Image("rewardPanelImageRel"); }
    SpritePtr TryGetGenericThemePrizeRibbonImage() const { return Image("genericThemePrizeRibbonRel"); }
    SpritePtr TryGetRewardGlyphsImage() const { return Image("rewardGlyphsImageRel"); }

    // The images that take a border are new sprites over the cached picture. The border is that of the sprite which the caller shows by
    // default.
    SpritePtr TryGetPopupBaseImage(glm::vec4 border) const { return Sliced("popupBaseImageRel", border); }
    SpritePtr TryGetButtonBaseInsetImage(glm::vec4 border) const { return Sliced("buttonBaseInsetRel", border); }
    SpritePtr TryGetSweepStakesPopupPanelImage(glm::vec4 border) const { return Sliced("sweepStakesPopupPanelRel", border); }
    SpritePtr TryGetPanelTextFieldImage(glm::vec4 border) const { return Sliced("panelTextFieldImageRel", border); }
    // Corner and size are in pixels from the lower left corner; an empty rectangle means all of the picture.
    SpritePtr TryGetMedallionTokenImage(glm::vec2 corner, glm::vec2 size) const;
    // The frame for a place in the list of prizes, 0 to 7.
    SpritePtr TryGetPrizeEntryFrame(int index) const;

    std::optional<engine::DateTime> TryGetAMOECutOff() const;

    // Reads one picture in each step. It ends early when the event lets go of this proxy.
    engine::Routine CacheAllContent() const { return Preload(m_lifeline); }
    // Forgets the pictures.
    void Clear() const;

private:
    using Lifeline = std::shared_ptr<const SweepStakeEventComponentProxy*>;

    static engine::Routine Preload(Lifeline::weak_type proxy);
    std::string IdOf(std::string_view member) const;
    std::string Text(std::string_view member) const;
    SpritePtr Image(std::string_view member) const;
    SpritePtr Sliced(std::string_view member, glm::vec4 border) const;

    const Lifeline m_lifeline = std::make_shared<const SweepStakeEventComponentProxy*>(this);
};

}  // namespace sweepstakes
