#pragma once

#include <memory>
#include <optional>
#include <string>

namespace engine {
class Sprite;
}

// The interfaces of live events that the sales work with.
namespace events {

// A live event that dresses one sale: its card, its popup and its medallion.
class IDynamicOfferEvent {
public:
    enum class Picture {
        CardFrame,
        CardTitlePanel,
        CardTitle,
        CardPurchaseButton,
        CardBackground,
        CardMascot,
        CardMarquee,
        CardTimerPanel,
        PopupPanel,
        PopupTitleBanner,
        PopupFlavour,
        PopupTitle,
        PopupTimerPanel,
        MedallionButton,
        MedallionActiveLabel,
        MedallionInactiveLabel,
        MedallionIcon1,
        MedallionIcon2,
        MedallionIcon3,
        MedallionIcon4,
        Token  // only a tester sees it
    };
    enum class Text { CardTitle, CardMarquee, PopupTitle };

    virtual ~IDynamicOfferEvent() = default;

    // The sale that the event dresses; none without a payload.
    virtual std::optional<std::string> SaleId() const = 0;
    // The event's own picture or text for a part of the sale; none where the sale keeps its usual one.
    virtual std::shared_ptr<engine::Sprite> TryGetImage(Picture picture) const = 0;
    virtual std::optional<std::string> TryGetText(Text text) const = 0;
};

// A live event whose own offer takes the place of a starter bundle's medallion.
class ISalesMedallionHider {
public:
    virtual ~ISalesMedallionHider() = default;

    virtual bool ShouldHideSaleMedallion() const = 0;
};

}  // namespace events
