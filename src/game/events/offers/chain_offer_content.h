#pragma once

#include "game/events/core/event_contracts.h"
#include "services/events/event.h"

namespace events {

// How a tier is unlocked.
enum class ChainOfferEventOfferType { eIAP, eAdWatch, eFree, eCoin };
enum class ChainOfferUiType { SingleTrack, DoubleTrack };

struct ChainOfferEventComponentView : ComponentWithData<ChainOfferEventComponentView> {
    struct DataModel {
        std::string ChainOfferVersion;
        bool RespectStarterBundle = false;        // the offer waits while only starter bundles are on sale
        bool StarterBundleOffWhenActive = false;  // the running offer hides the starter bundles' medallions
        int AutomaticPopupCooldown = 0;           // in seconds
        std::string titleLabelRel, titleLabelOneRel, titleLabelTwoRel, freeLabelRel, adWatchLabelRel, chainTipLabelRel;
        std::string chainDescriptionLabelRel, endingDescriptionLabelRel, completedLabelRel, chainEndDescriptionLabelRel;

        void Describe(engine::Fields& f);
    };

    static constexpr const char* typeAndVersion = "chain-offer-event-view-v1";
    DataModel data;
};

class ChainOfferEventComponentProxy : public ComponentProxy, public IComponentProxy {
public:
    explicit ChainOfferEventComponentProxy(Event& parentEvent);

    const ChainOfferEventComponentView::DataModel& Data() const { return m_data; }

    std::string TitleLabel() const override { return Text(m_data.titleLabelRel); }
    std::string TitleLabelOne() const { return Text(m_data.titleLabelOneRel); }
    std::string TitleLabelTwo() const { return Text(m_data.titleLabelTwoRel); }
    std::string FreeLabel() const { return Text(m_data.freeLabelRel); }
    std::string AdWatchLabel() const { return Text(m_data.adWatchLabelRel); }
    std::string ChainTipLabel() const { return Text(m_data.chainTipLabelRel); }
    std::string ChainDescriptionLabelRel() const { return Text(m_data.chainDescriptionLabelRel); }
    std::string EndingDescriptionLabelRel() const { return Text(m_data.endingDescriptionLabelRel); }
    std::string CompletedLabelRel() const { return Text(m_data.completedLabelRel); }
    std::string ChainEndDescriptionLabelRel() const { return Text(m_data.chainEndDescriptionLabelRel); }

private:
    std::string Text(const std::string& id) const { return ParentEvent().GetLocalisedText(id); }

    ChainOfferEventComponentView::DataModel m_data;
};

struct ChainOfferEventSaveData : SavedDataModel {
    static constexpr const char* k_name = "ChainOfferEventSaveData";

    bool HasShownEventCompletedPopup = false;
    engine::DateTime AutomaticPopupTimestamp;
    bool LastChanceShown = false;

    std::string Name() const override { return k_name; }
    void Describe(engine::Fields& f) override;
};

}  // namespace events
