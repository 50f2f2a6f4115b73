#pragma once

#include <glm/vec4.hpp>

#include "game/events/core/event_contracts.h"
#include "game/events/core/event_resource_cache.h"
#include "services/events/event.h"

// What the server says of a board collection, and what is saved of it.
namespace events {

struct BoardCollectionEventPayload {
    engine::OrderedMap<std::string, engine::List<int>> GroupsOfTileIndices;
    std::string Variation;  // names other looks of the tokens on the board; may be empty

    // The first tile that the payload names twice; none when all is well.
    std::optional<int> ValidateEventPayload() const;
    void Describe(engine::Fields& f);
};

struct BoardCollectionEventSaveData : SavedDataModel {
    engine::OrderedMap<std::string, int> ActiveTilesByGroup;

    std::string Name() const override { return "BoardCollectionEventSaveData"; }
    void Describe(engine::Fields& f) override;
};

struct BoardCollectionEventComponentView : ComponentWithData<BoardCollectionEventComponentView> {
    static constexpr const char* typeAndVersion = "board-collection-event-view-v1";
    // The view's data: a number, and the ids of texts and of pictures.
    struct DataModel {
        int TokensPerTileAttachmentRel = 0;
        std::string titleLabelRel, eventInfoLabelRel;
        std::string tokenImageRel;
        std::string popupPanelImageRel, popupFlavourImageRel, popupFlavourOverlayImageRel, popupButtonBaseImageRel;
        std::string popupTimerPanelImageRel, popupCloseButtonImageRel, popupTitleBannerImageRel, popupPanelBackingImageRel;
        std::string startPopupGrandPrizeFrameImageRel, rewardPopupBackgroundTilePatternImageRel, rewardPopupScrollViewTopDividerImageRel;
        std::string progressBarFillImageRel, progressBarBackgroundImageRel, progressBarEventTokenImageRel;
        std::string rewardTierFrameImageRel, rewardTierBackingImageRel, rewardTierClaimedImageRel, rewardTierUnclaimedImageRel;

        void Describe(engine::Fields& f);
    } data;
};

class BoardCollectionEventComponentProxy : public EventResourceCacheUser, public IComponentProxy {
public:
    using SpritePtr = std::shared_ptr<engine::Sprite>;
    using Border = const glm::vec4&;

    explicit BoardCollectionEventComponentProxy(Event& parentEvent);

    int TokensPerTile() const { return std::max(m_ids.TokensPerTileAttachmentRel, 1); }
    std::string TitleLabel() const override { return ParentEvent().GetLocalisedText(m_ids.titleLabelRel); }
    // The text has "{0}" for the size of the next goal.
    std::string EventInfoLabel() const { return ParentEvent().GetLocalisedText(m_ids.eventInfoLabelRel); }

    // The pictures are none where the event doesn't bring them.
    SpritePtr TryGetTokenImage() const { return Image(m_ids.tokenImageRel); }
    SpritePtr TryGetPopupPanelImage(Border border) const { return Image(m_ids.popupPanelImageRel, border); }
    SpritePtr TryGetPopupFlavourImage() const { return Image(m_ids.popupFlavourImageRel); }
    SpritePtr TryGetPopupFlavourOverlayImage(Border border) const { return Image(m_ids.popupFlavourOverlayImageRel, border); }
    SpritePtr TryGetPopupButtonBaseImage(Border border) const { return Image(m_ids.popupButtonBaseImageRel, border); }
    SpritePtr TryGetPopupTimerPanelImage(Border border) const { return Image(m_ids.popupTimerPanelImageRel, border); }
    SpritePtr TryGetPopupCloseButtonImage() const { return Image(m_ids.popupCloseButtonImageRel); }
    SpritePtr TryGetPopupTitleBannerImage() const { return Image(m_ids.popupTitleBannerImageRel); }
    SpritePtr TryGetPopupPanelBackingImage(Border border) const { return Image(m_ids.popupPanelBackingImageRel, border); }
    SpritePtr TryGetStartPopupGrandPrizeFrameImage() const { return Image(m_ids.startPopupGrandPrizeFrameImageRel); }
    SpritePtr TryGetRewardPopupBackgroundTilePatternImage() const { return Image(m_ids.rewardPopupBackgroundTilePatternImageRel); }
    SpritePtr TryGetRewardPopupScrollViewTopDividerImage(Border border) const {
        return Image(m_ids.rewardPopupScrollViewTopDividerImageRel, border);
    }
    SpritePtr TryGetProgressBarFillImage(Border border) const { return Image(m_ids.progressBarFillImageRel, border); }
    SpritePtr TryGetProgressBarBackgroundImage(Border border) const { return Image(m_ids.progressBarBackgroundImageRel, border); }
    SpritePtr TryGetProgressBarEventTokenImage() const { return Image(m_ids.progressBarEventTokenImageRel); }
    SpritePtr TryGetRewardTierFrameImage() const { return Image(m_ids.rewardTierFrameImageRel); }
    SpritePtr TryGetRewardTierBackingImage() const { return Image(m_ids.rewardTierBackingImageRel); }
    SpritePtr TryGetRewardTierClaimedImage() const { return Image(m_ids.rewardTierClaimedImageRel); }
    SpritePtr TryGetRewardTierUnclaimedImage() const { return Image(m_ids.rewardTierUnclaimedImageRel); }

private:
    SpritePtr Image(const std::string& assetId) const { return SpriteOf(assetId); }
    SpritePtr Image(const std::string& assetId, Border border) const;

    BoardCollectionEventComponentView::DataModel m_ids;
};

}  // namespace events
