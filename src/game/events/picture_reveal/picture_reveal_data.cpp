/*
 * Maps the payload, the saved progress and the view's ids to named fields, and gives out the
 * hidden pictures by number. The proxy copies the ids from the view when it is made, and its texts
 * and sprites are looked up from that copy.
 */
#include "game/events/picture_reveal/picture_reveal_data.h"

#include "engine/data/fields.h"

namespace events {

void PictureRevealPictureData::Describe(engine::Fields& f) {
    CoverGridData::Describe(f);
    f("RevealCosts", RevealCosts);
}

void PictureRevealEventPayload::Describe(engine::Fields& f) {
    LevelCurrencyPayload::Describe(f);
    f("Pictures", Pictures);
}

void PictureRevealEventSaveData::Describe(engine::Fields& f) {
    f("CompletedPictures", CompletedPictures)("CurrentCoversRevealed", CurrentCoversRevealed);
}

void PictureRevealEventComponentView::DataModel::Describe(engine::Fields& f) {
    f("titleLabelRel", titleLabelRel)("eventIntroLabelRel", eventIntroLabelRel)("unlockLabelRel", unlockLabelRel);
    f("moreCurrencyLabelRel", moreCurrencyLabelRel)("eventCompleteLabelRel", eventCompleteLabelRel)("lastChanceLabelRel",
                                                                                                    lastChanceLabelRel);
    f("howToPlay1Rel", howToPlay1Rel)("howToPlay2Rel", howToPlay2Rel)("howToPlay3Rel", howToPlay3Rel)("howToPlay4Rel", howToPlay4Rel);
    f("picCompleteLabelRel", picCompleteLabelRel)("loseLabelRel", loseLabelRel);

    // The names are built once, from hiddenImage1Rel for element 0 to hiddenImage20Rel for element
    // 19. Being static, they also outlive the call, and so do the pointers passed to the fields.
    static const auto k_imageNames = [] {
        decltype(hiddenImageRels) names;
        for (std::size_t i = 0; i < names.size(); ++i) names[i] = fmt::format("hiddenImage{}Rel", i + 1);
        return names;
    }();
    for (std::size_t i = 0; i < hiddenImageRels.size(); ++i) f(k_imageNames[i].c_str(), hiddenImageRels[i]);
}

// Without a view the ids stay empty. A view that changes later doesn't reach this copy.
PictureRevealEventComponentProxy::PictureRevealEventComponentProxy(Event& parentEvent) : ComponentProxy(parentEvent) {
    if (const auto view = parentEvent.TryGetFirstComponentByType<PictureRevealEventComponentView>()) m_ids = view->data;
}

// Numbers start at 1 and the array at 0: 1 reads element 0 and 20 reads element 19, while 0 and 21
// give null.
std::shared_ptr<engine::Sprite> PictureRevealEventComponentProxy::GetSpriteForHiddenImage(int index) const {
    if (index < 1 || index > std::ssize(m_ids.hiddenImageRels)) return nullptr;
    return ParentEvent().GetSpriteAsset(m_ids.hiddenImageRels[static_cast<std::size_t>(index - 1)]);
}

}  // namespace events
