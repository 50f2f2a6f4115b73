#pragma once

#include "game/events/core/theming_event.h"
#include "rules/events/sales_contracts.h"

namespace events {

struct DynamicOfferEventComponentView : ThemingEventComponentView {
    static constexpr const char* typeAndVersion = "dynamic-offer-event-view-v2";

    std::string GetTypeAndVersion() const override { return typeAndVersion; }
};

// The sale's pictures and texts. Whoever shows a picture gives it the border of the one that it replaces.
class DynamicOfferEventComponentProxy : public EventResourceCacheUser {
public:
    using EventResourceCacheUser::EventResourceCacheUser;

    std::shared_ptr<engine::Sprite> TryGetImage(IDynamicOfferEvent::Picture picture) const;
    std::optional<std::string> TryGetText(IDynamicOfferEvent::Text text) const;

private:
    std::string IdIn(std::string_view member) const;
};

struct DynamicOfferEventPayload {
    static constexpr const char* PayloadName = "Dynamic-Offer-Event-Payload";

    std::string SaleId;

    void Describe(engine::Fields& f);
};

// Names one sale of the shop, and brings the pictures and texts that it wears meanwhile.
class DynamicOfferEvent : public SilentEvent, public IDynamicOfferEvent {
public:
    static constexpr const char* TypeAndVersion = "dynamic-offer.event.kq.v2";
    static constexpr const char* EventName = "DynamicOfferEvent";

    explicit DynamicOfferEvent(EventService& eventService) : SilentEvent(EventName, eventService) {}

    std::optional<std::string> SaleId() const override { return m_eventPayload ? std::optional(m_eventPayload->SaleId) : std::nullopt; }
    std::shared_ptr<engine::Sprite> TryGetImage(Picture picture) const override;
    std::optional<std::string> TryGetText(Text text) const override;

protected:
    void RegisterModules() override;

private:
    std::optional<DynamicOfferEventPayload> m_eventPayload;
};

}  // namespace events
