/*
 * Finds the pictures and texts that a sale wears. A request goes from the event to its component
 * proxy, which turns the enum value into the name of a view member, asks the event's view for the
 * id under that name, and resolves the id to a sprite or a text. Where the proxy or the view is
 * missing, the request ends in a null sprite or no text.
 */
#include "game/events/offers/dynamic_offer_event.h"

#include "engine/data/fields.h"

namespace events {

namespace {

// The names are the keys given to the view's IdOf, so they must keep their exact spelling. The
// switch has no default, which lets the compiler warn of an enumerator without a name; a value
// outside the enum gives an empty name.
const char* ViewMemberOf(IDynamicOfferEvent::Picture picture) {
    using enum IDynamicOfferEvent::Picture;
    switch (picture) {
        case CardFrame: return "bundleFrameImageRel";
        case CardTitlePanel: return "bundleTitlePanelImageRel";
        case CardTitle: return "bundleTitleImageRel";
        case CardPurchaseButton: return "bundlePurchaseButtonPanelImageRel";
        case CardBackground: return "bundleShopBackgroundImageRel";
        case CardMascot: return "bundleShopMrParcelloImageRel";
        case CardMarquee: return "bundleMarqueeImageRel";
        case CardTimerPanel: return "bundleTimerPanelImageRel";
        case PopupPanel: return "salesPopupPanelImageRel";
        case PopupTitleBanner: return "salesPopupTitleBannerImageRel";
        case PopupFlavour: return "salesPopupFlavourImageRel";
        case PopupTitle: return "salesPopupTitleImageRel";
        case PopupTimerPanel: return "salesPopupTimerPanelImageRel";
        case MedallionButton: return "medallionButtonImageRel";
        case MedallionActiveLabel: return "activeLabelImageRel";
        case MedallionInactiveLabel: return "inactiveLabelImageRel";
        case MedallionIcon1: return "medallionIcon1ImageRel";
        case MedallionIcon2: return "medallionIcon2ImageRel";
        case MedallionIcon3: return "medallionIcon3ImageRel";
        case MedallionIcon4: return "medallionIcon4ImageRel";
        case Token: return "tokenImageRel";
    }
    return "";
}

// Whatever is neither CardTitle nor CardMarquee gets the popup's title, so a new kind of text
// needs its own branch here.
const char* ViewMemberOf(IDynamicOfferEvent::Text text) {
    using enum IDynamicOfferEvent::Text;
    return text == CardTitle ? "bundleTitleTextRel" : text == CardMarquee ? "bundleMarqueeTextRel" : "salesPopupTitleTextRel";
}

}  // namespace

// The view is looked up with each call, not kept. Without one the id is empty, the same as for a
// member that was left blank.
std::string DynamicOfferEventComponentProxy::IdIn(std::string_view member) const {
    const auto view = ParentEvent().TryGetFirstComponentByType<DynamicOfferEventComponentView>();
    return view ? view->IdOf(member) : std::string();
}

std::shared_ptr<engine::Sprite> DynamicOfferEventComponentProxy::TryGetImage(IDynamicOfferEvent::Picture picture) const {
    return SpriteOf(IdIn(ViewMemberOf(picture)));
}

// An empty id becomes nullopt, so a caller can tell a sale that names no text from one that does.
std::optional<std::string> DynamicOfferEventComponentProxy::TryGetText(IDynamicOfferEvent::Text text) const {
    const std::string id = IdIn(ViewMemberOf(text));
    return id.empty() ? std::nullopt : std::optional(TextOf(id));
}

void DynamicOfferEventPayload::Describe(engine::Fields& f) { f("SaleId", SaleId); }

// The payload is optional. As long as none has been read, SaleId() gives nullopt.
void DynamicOfferEvent::RegisterModules() {
    if (!CustomPayload().IsNull()) m_eventPayload = CustomPayloadTo<DynamicOfferEventPayload>();
}

std::shared_ptr<engine::Sprite> DynamicOfferEvent::TryGetImage(Picture picture) const {
    const auto proxy = GetComponentProxyByType<DynamicOfferEventComponentProxy>();
    return proxy ? proxy->TryGetImage(picture) : nullptr;
}

std::optional<std::string> DynamicOfferEvent::TryGetText(Text text) const {
    const auto proxy = GetComponentProxyByType<DynamicOfferEventComponentProxy>();
    return proxy ? proxy->TryGetText(text) : std::nullopt;
}

}  // namespace events
