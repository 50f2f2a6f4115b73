/*
 * Turns the member names of a sweepstakes event's view component into texts, pictures and a
 * cut-off time. A lookup goes from the parent event to its first such component, then to the id
 * stored under the member's name, and finally to the text or sprite with that id. Where the
 * component or the id is missing, the path ends early with an empty result. Preload walks the same
 * path ahead of the screens, spreading the pictures over many frames.
 */
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"

#include <array>
#include <utility>

#include "engine/data/fields.h"
#include "engine/draw/pictures/sprite.h"

namespace sweepstakes {

namespace {

// The position is the place in the list of prizes, so the order matters. These are stems: "Rel",
// "Image" or "ImageRel" is appended to form the names that are compared or looked up.
constexpr std::array k_prizeEntryFrames{"prizeEntryFrameOne",  "prizeEntryFrameTwo", "prizeEntryFrameThree", "prizeEntryFrameFour",
                                        "prizeEntryFrameFive", "prizeEntryFrameSix", "prizeEntryFrameSeven", "prizeEntryFrameEight"};

// Each entry must match the event's member name exactly, since an unknown one is passed over
// silently. The prize entry frames and iapOfferPopupImageRel aren't listed, so Preload doesn't
// fetch them.
constexpr const char* k_preloadedImages[]{"tokenImageRel",
                                          "medallionBackingImageRel",
                                          "medallionTokenBackingImageRel",
                                          "medallionTokenImageRel",
                                          "medallionLabelImageRel",
                                          "parcelloBoardImageRel",
                                          "mainScreenBackgroundImageRel",
                                          "eventIntroductionFlavourImageRel",
                                          "shopOfferFlavourImageRel",
                                          "signInFlavourImageRel",
                                          "outOfTicketsImageRel",
                                          "eventEndedFlavourImageRel",
                                          "titleBannerImageRel",
                                          "headerPanelImageRel",
                                          "headerPanelStretcherImageRel",
                                          "closeButtonImageRel",
                                          "genericThemePrizeRibbonRel",
                                          "rewardGlyphsImageRel",
                                          "tabPanelImageRel",
                                          "rewardPanelImageRel",
                                          "popupBaseImageRel",
                                          "buttonBaseInsetRel",
                                          "sweepStakesPopupPanelRel",
                                          "panelTextFieldImageRel"};

}  // namespace

// Members come unchecked from the event's data, so a member of another type, such as a number,
// counts as missing.
std::string SweepStakeEventComponentView::DataModel::IdOf(std::string_view member) const {
    const engine::Value* const id = members.IsObject() ? members.Find(member) : nullptr;
    return id && id->IsText() ? id->AsText() : std::string();
}

// A number beyond the range of int counts as none: with a 32-bit int, 2147483647 passes but
// 2147483648 gives 0. Negative numbers do pass, and TryGetAMOECutOff turns them away.
std::int64_t SweepStakeEventComponentView::DataModel::GraceOneEndSeconds() const {
    const engine::Value* const seconds = members.IsObject() ? members.Find("graceOneEndSecondsRel") : nullptr;
    return seconds && seconds->IsInteger() && std::in_range<int>(seconds->AsInteger()) ? seconds->AsInteger() : 0;
}

void SweepStakeEventComponentView::Describe(engine::Fields& f) {
    EventComponent::Describe(f);
    // The object is kept whole rather than field by field, so a new member needs only a getter in
    // the proxy.
    f("data", data.members);
}

// Takes two steps, because a place holds the name of a frame and not an id. Index 2 reads
// "prizeEntryFrameThreeRel"; if that says "prizeEntryFrameFiveImage", the result is the id under
// "prizeEntryFrameFiveImageRel". Several places can thus share one frame.
std::string SweepStakeEventComponentViewDataUtils::TryGetPrizeEntryFrameImage(const SweepStakeEventComponentView::DataModel& data,
                                                                              int index) {
    if (index < 0 || index >= std::ssize(k_prizeEntryFrames)) return {};
    const std::string place = k_prizeEntryFrames[static_cast<std::size_t>(index)];
    return TryConvertPrizeEntryImageNameToImagePath(data, data.IdOf(place + "Rel"));
}

// Only the eight known names are accepted. The empty name of a place that isn't filled in matches
// none of them and gives an empty id.
std::string SweepStakeEventComponentViewDataUtils::TryConvertPrizeEntryImageNameToImagePath(
    const SweepStakeEventComponentView::DataModel& data, std::string_view name) {
    for (const std::string frame : k_prizeEntryFrames) {
        if (name == frame + "Image") return data.IdOf(frame + "ImageRel");
    }
    return {};
}

std::string SweepStakeEventComponentProxy::IdOf(std::string_view member) const {
    const auto view = ParentEvent().TryGetFirstComponentByType<SweepStakeEventComponentView>();
    return view ? view->data.IdOf(member) : std::string();
}

std::string SweepStakeEventComponentProxy::Text(std::string_view member) const {
    const std::string id = IdOf(member);
    return id.empty() ? id : TextOf(id);
}

SpritePtr SweepStakeEventComponentProxy::Image(std::string_view member) const {
    const std::string id = IdOf(member);
    return id.empty() ? nullptr : SpriteOf(id);
}

SpritePtr SweepStakeEventComponentProxy::Sliced(std::string_view member, glm::vec4 border) const {
    const SpritePtr whole = Image(member);
    return whole ? engine::Sprite::WithBorder(whole, border) : nullptr;
}

SpritePtr SweepStakeEventComponentProxy::TryGetMedallionTokenImage(glm::vec2 corner, glm::vec2 size) const {
    const SpritePtr whole = Image("medallionTokenImageRel");
    return whole ? engine::Sprite::CutOut(whole, corner, size) : nullptr;
}

// Can't go through Image(), which would take the frame's name for an asset id.
SpritePtr SweepStakeEventComponentProxy::TryGetPrizeEntryFrame(int index) const {
    const auto view = ParentEvent().TryGetFirstComponentByType<SweepStakeEventComponentView>();
    const std::string id = view ? SweepStakeEventComponentViewDataUtils::TryGetPrizeEntryFrameImage(view->data, index) : std::string();
    return id.empty() ? nullptr : SpriteOf(id);
}

// No value means that the event sets no cut-off. Without the check, the 0 that stands for none
// would become the first second of 1970.
std::optional<engine::DateTime> SweepStakeEventComponentProxy::TryGetAMOECutOff() const {
    const auto view = ParentEvent().TryGetFirstComponentByType<SweepStakeEventComponentView>();
    if (!view || view->data.GraceOneEndSeconds() <= 0) return {};
    return engine::DateTime::FromUnixSeconds(view->data.GraceOneEndSeconds());
}

// Static, and given a weak pointer by value, because the routine can outlive the proxy between two
// frames. The proxy owns the lifeline, so the pointer expires with it.
engine::Routine SweepStakeEventComponentProxy::Preload(Lifeline::weak_type proxy) {
    for (const char* const member : k_preloadedImages) {
        // Has to be checked anew after every pause. Locking keeps alive only the holder of the
        // pointer and not the proxy, so the proxy must be destroyed on the thread that steps this
        // routine.
        if (proxy.expired()) co_return;
        (*proxy.lock())->Image(member);
        // Pauses even when the event lacks the picture, so a full run always takes 24 pauses.
        co_yield engine::k_nextFrame;
    }
}

void SweepStakeEventComponentProxy::Clear() const {
    // There may be no cache, hence the check. Sprites that a screen still holds live on through
    // their own shared pointers.
    if (ResourceCache()) ResourceCache()->Clear();
}

}  // namespace sweepstakes
