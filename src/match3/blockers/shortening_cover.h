#pragma once

#include <memory>

#include "match3/views/pieces/cover_views.h"
#include "match3/views/pieces/shortening_view.h"

namespace match3 {

class IEntityView;

class ShorteningCoverExtraProxySO : public ExtraProxySO {
public:
    EVDAnimationSpecification animationSpecification;
    std::vector<LineDirectionAnimationPairing> lineDirectionAnimationPairings;
    std::vector<LineDirectionAnimationPairing> directionalRemoveAnimationPairings;
    std::string placeholderEntityID;
    std::vector<std::string> updateLineLengthMessages;
    ShorteningCoverParts parts;

    void Describe(engine::Fields& f) override;
};

class ShorteningCoverBehaviourExtraProxySO : public ExtraProxySO {
public:
    engine::Shared<const ShorteningCoverExtraProxySO> shorteningCoverExtra;
    engine::Shared<const ResizableExtraProxySO> resizableExtra;

    void Describe(engine::Fields& f) override;
};

// The picture of a line as a rug over all its cells, which is rolled up row by row.
class ShorteningCoverBehaviourModule : public ShorteningViewBehaviourModule {
public:
    ShorteningCoverBehaviourModule(IEntity& entity, const ShorteningCoverBehaviourExtraProxySO& settings);

    void Update() override;
    void OnInvalidTapTriggered();

protected:
    void SetShorteningLength(int length) override;
    void UpdateShorteningLength(int newLength, NumberVector2 position) override;
    void OnTransitionToRemovalAnim(bool immediate) override;
    void OnFinishedAnimatingShortening() override;
    void OnEntityDestroyed(IEntity& entity) override;

private:
    void BuildShorteningCoverVisuals(IEntity& entity);
    void BuildPicture(Maybe<IEntityView> view);
    void PlaceOverFreedCells(int newLength, NumberVector2 position);
    void PlayRemovalAnimation();

    const ShorteningCoverExtraProxySO& m_behaviourExtraProxy;
    const ResizableExtraProxySO& m_resizableExtraProxy;
    engine::Ref<IShorteningCover> m_shorteningCoverMono;
    int m_width = 0;
    int m_height = 0;
    GridCoordinates m_bottomLeftCorner;
    bool m_transitionToRemovalAnimation = false;  // the next step plays the removal animation
    bool m_playingRemovalAnimation = false;
};

}  // namespace match3
