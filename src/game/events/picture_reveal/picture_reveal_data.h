#pragma once

#include <array>

#include "game/events/minigames/token_event.h"

// What the server says of a picture reveal, and what is saved of it.
namespace events {

struct PictureRevealPictureData : CoverGridData {
    engine::List<int> RevealCosts;  // the price of each cover; the list may be shorter than the grid

    void Describe(engine::Fields& f);
};

struct PictureRevealEventPayload : LevelCurrencyPayload {
    engine::List<PictureRevealPictureData> Pictures;

    void Describe(engine::Fields& f);
};

struct PictureRevealEventSaveData : SavedDataModel {
    int CompletedPictures = 0;
    engine::OrderedSet<int> CurrentCoversRevealed;

    std::string Name() const override { return "PictureRevealEventSaveData"; }
    void Describe(engine::Fields& f) override;
};

struct PictureRevealEventComponentView : ComponentWithData<PictureRevealEventComponentView> {
    static constexpr const char* typeAndVersion = "picture-reveal-event-view-v1";
    // The ids of texts and of pictures.
    struct DataModel {
        std::string titleLabelRel, eventIntroLabelRel, unlockLabelRel, moreCurrencyLabelRel, eventCompleteLabelRel, lastChanceLabelRel;
        std::string howToPlay1Rel, howToPlay2Rel, howToPlay3Rel, howToPlay4Rel, picCompleteLabelRel, loseLabelRel;
        std::array<std::string, 20> hiddenImageRels;

        void Describe(engine::Fields& f);
    } data;
};

class PictureRevealEventComponentProxy : public ComponentProxy, public IComponentProxy {
public:
    explicit PictureRevealEventComponentProxy(Event& parentEvent);

    std::string TitleLabel() const override { return Text(m_ids.titleLabelRel); }
    std::string EventIntroLabel() const { return Text(m_ids.eventIntroLabelRel); }
    std::string UnlockLabel() const { return Text(m_ids.unlockLabelRel); }
    std::string MoreCurrencyLabel() const { return Text(m_ids.moreCurrencyLabelRel); }
    std::string EventCompleteLabel() const { return Text(m_ids.eventCompleteLabelRel); }
    std::string LastChanceLabel() const { return Text(m_ids.lastChanceLabelRel); }
    std::string HowToPlay1() const { return Text(m_ids.howToPlay1Rel); }
    std::string HowToPlay2() const { return Text(m_ids.howToPlay2Rel); }
    std::string HowToPlay3() const { return Text(m_ids.howToPlay3Rel); }
    std::string HowToPlay4() const { return Text(m_ids.howToPlay4Rel); }
    std::string PicCompleteLabel() const { return Text(m_ids.picCompleteLabelRel); }
    std::string LoseLabel() const { return Text(m_ids.loseLabelRel); }
    // The picture of that number, from 1. It is read from its file with each call; there may be none.
    std::shared_ptr<engine::Sprite> GetSpriteForHiddenImage(int index) const;

private:
    std::string Text(const std::string& id) const { return ParentEvent().GetLocalisedText(id); }

    PictureRevealEventComponentView::DataModel m_ids;
};

}  // namespace events
