#include "game/events/offers/chain_offer_content.h"

#include "engine/data/fields.h"

namespace events {

void ChainOfferEventComponentView::DataModel::Describe(engine::Fields& f) {
    f("ChainOfferVersion", ChainOfferVersion)("RespectStarterBundle", RespectStarterBundle);
    f("StarterBundleOffWhenActive", StarterBundleOffWhenActive)("AutomaticPopupCooldown", AutomaticPopupCooldown);
    f("titleLabelRel", titleLabelRel)("titleLabelOneRel", titleLabelOneRel)("titleLabelTwoRel", titleLabelTwoRel);
    f("freeLabelRel", freeLabelRel)("adWatchLabelRel", adWatchLabelRel)("chainTipLabelRel", chainTipLabelRel);
    f("chainDescriptionLabelRel", chainDescriptionLabelRel)("endingDescriptionLabelRel", endingDescriptionLabelRel);
    f("completedLabelRel", completedLabelRel)("chainEndDescriptionLabelRel", chainEndDescriptionLabelRel);
}

ChainOfferEventComponentProxy::ChainOfferEventComponentProxy(Event& parentEvent) : ComponentProxy(parentEvent) {
    if (const auto view = parentEvent.TryGetFirstComponentByType<ChainOfferEventComponentView>()) m_data = view->data;
}

void ChainOfferEventSaveData::Describe(engine::Fields& f) {
    f("HasShownEventCompletedPopup", HasShownEventCompletedPopup)("AutomaticPopupTimestamp", AutomaticPopupTimestamp);
    f("LastChanceShown", LastChanceShown);
}

}  // namespace events
