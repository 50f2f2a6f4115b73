/*
 * Names the serialised fields of a board collection event and gives access to its pictures. The
 * payload sorts tiles into groups, which ValidateEventPayload checks, and the save data holds the
 * active tiles by group. The component proxy takes the asset ids from the event's first component
 * view when it is constructed; Image later resolves such an id through the event's resource cache.
 */
#include "game/events/board_collection/board_collection_data.h"

#include "engine/data/fields.h"
#include "game/events/core/event_component_proxy_image_helper.h"

namespace events {

// A value means failure: it is the first tile found twice, whether in two groups or within one.
// Groups of {3, 7} and {7, 12} give 7; {3, 7} and {12} give nullopt, as does a payload without
// groups.
std::optional<int> BoardCollectionEventPayload::ValidateEventPayload() const {
    engine::OrderedSet<int> named;
    for (const auto& [group, tiles] : GroupsOfTileIndices) {
        for (const int tile : tiles) {
            // Add returns false for a number that is already in the set.
            if (!named.Add(tile)) return tile;
        }
    }
    return std::nullopt;
}

void BoardCollectionEventPayload::Describe(engine::Fields& f) { f("GroupsOfTileIndices", GroupsOfTileIndices)("Variation", Variation); }

void BoardCollectionEventSaveData::Describe(engine::Fields& f) { f("ActiveTilesByGroup", ActiveTilesByGroup); }

void BoardCollectionEventComponentView::DataModel::Describe(engine::Fields& f) {
    f("TokensPerTileAttachmentRel", TokensPerTileAttachmentRel)("titleLabelRel", titleLabelRel)("eventInfoLabelRel", eventInfoLabelRel);
    f("tokenImageRel", tokenImageRel)("popupPanelImageRel", popupPanelImageRel);
    f("popupFlavourImageRel", popupFlavourImageRel)("popupFlavourOverlayImageRel", popupFlavourOverlayImageRel);
    f("popupButtonBaseImageRel", popupButtonBaseImageRel)("popupTimerPanelImageRel", popupTimerPanelImageRel);
    f("popupCloseButtonImageRel", popupCloseButtonImageRel)("popupTitleBannerImageRel", popupTitleBannerImageRel);
    f("popupPanelBackingImageRel", popupPanelBackingImageRel)("startPopupGrandPrizeFrameImageRel", startPopupGrandPrizeFrameImageRel);
    f("rewardPopupBackgroundTilePatternImageRel", rewardPopupBackgroundTilePatternImageRel)("rewardPopupScrollViewTopDividerImageRel",
                                                                                            rewardPopupScrollViewTopDividerImageRel);
    f("progressBarFillImageRel", progressBarFillImageRel)("progressBarBackgroundImageRel", progressBarBackgroundImageRel);
    f("progressBarEventTokenImageRel", progressBarEventTokenImageRel)("rewardTierFrameImageRel", rewardTierFrameImageRel);
    f("rewardTierBackingImageRel", rewardTierBackingImageRel)("rewardTierClaimedImageRel", rewardTierClaimedImageRel);
    f("rewardTierUnclaimedImageRel", rewardTierUnclaimedImageRel);
}

BoardCollectionEventComponentProxy::BoardCollectionEventComponentProxy(Event& parentEvent) : EventResourceCacheUser(parentEvent) {
    // An event without such a view leaves m_ids as it was default-initialised.
    if (const auto view = parentEvent.TryGetFirstComponentByType<BoardCollectionEventComponentView>()) m_ids = view->data;
}

auto BoardCollectionEventComponentProxy::Image(const std::string& assetId, Border border) const -> SpritePtr {
    // The cache is only lent to the helper, as a plain pointer; ownership stays where it is.
    return EventComponentProxyImageHelper::TryGetImageWithBorder(assetId, border, ResourceCache().get(), ParentEvent());
}

}  // namespace events
