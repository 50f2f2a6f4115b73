#include "match3/blockers/shortening_cover.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "match3/blockers/shortening_entity.h"
#include "match3/core/entities/entity_position.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<ShorteningCoverExtraProxySO> s_shorteningCover;
static const engine::Registered<ShorteningCoverBehaviourExtraProxySO> s_shorteningCoverBehaviour;

void ShorteningCoverExtraProxySO::Describe(engine::Fields& f) {
    f("AnimationSpecification", animationSpecification)("LineDirectionAnimationPairings", lineDirectionAnimationPairings);
    f("DirectionalRemoveAnimationPairings", directionalRemoveAnimationPairings)("PlaceholderEntityID", placeholderEntityID);
    f("UpdateLineLengthMessages", updateLineLengthMessages);
    parts.Describe(f);
}

void ShorteningCoverBehaviourExtraProxySO::Describe(engine::Fields& f) {
    f("ShorteningCoverExtra", shorteningCoverExtra)("ResizableExtra", resizableExtra);
}

ShorteningCoverBehaviourModule::ShorteningCoverBehaviourModule(IEntity& entity, const ShorteningCoverBehaviourExtraProxySO& settings)
    : ShorteningViewBehaviourModule(entity),
      m_behaviourExtraProxy(*settings.shorteningCoverExtra),
      m_resizableExtraProxy(*settings.resizableExtra) {
    m_placeholderEntityType = m_behaviourExtraProxy.placeholderEntityID;
    entity.OnEntityAttachedEvent.Add(this, &ShorteningCoverBehaviourModule::BuildShorteningCoverVisuals);
}

void ShorteningCoverBehaviourModule::BuildShorteningCoverVisuals(IEntity& entity) {
    entity.OnEntityAttachedEvent.Remove(this, &ShorteningCoverBehaviourModule::BuildShorteningCoverVisuals);
    SetupFromParentModule(entity);
    SetupShorteningAnimation(m_behaviourExtraProxy.animationSpecification, entity, m_behaviourExtraProxy.lineDirectionAnimationPairings);
    m_bottomLeftCorner = entity.Parent()->Position().Coordinates();
    const GridCoordinates size = ShorteningEntityBehaviourModule::SizeOf(*entity.Parent());
    m_width = size.x;
    m_height = size.y;
    BuildPicture(TryGetMainView(entity));
}

void ShorteningCoverBehaviourModule::BuildPicture(Maybe<IEntityView> view) {
    if (view && !view->HasPicture()) return;
    if (view) m_shorteningCoverMono = view->TryGet<IShorteningCover>().Get();
    if (!m_shorteningCoverMono) foundation::LogUtils::ErrorLog("Resizable cover could not locate IShorteningCover monobehaviour.");
    const Maybe<IResizable> resizable = view->TryGet<IResizable>();
    if (!resizable) foundation::LogUtils::ErrorLog("Resizable cover could not locate IResizable monobehaviour.");
    resizable->CreateResizableView(m_resizableExtraProxy, m_width, m_height);
    m_shorteningCoverMono->CreateShorteningCover(m_behaviourExtraProxy.parts, m_width, m_height, m_direction,
                                                 resizable->ResizableViewSegments());
}

void ShorteningCoverBehaviourModule::SetShorteningLength(int length) {
    ShorteningViewBehaviourModule::SetShorteningLength(length);
    m_completedAnimationProgress -= AsProgress(1);
}

void ShorteningCoverBehaviourModule::UpdateShorteningLength(int newLength, NumberVector2 position) {
    ShorteningViewBehaviourModule::UpdateShorteningLength(newLength, position);
    PlaceOverFreedCells(newLength, position);
    if (m_transitionToRemovalAnimation) {
        PlayRemovalAnimation();
    } else if (m_shorteningCoverMono) {
        m_shorteningCoverMono->OnShortenCover();
    }
    SendUpdateLengthMessages(m_behaviourExtraProxy.updateLineLengthMessages);
}

void ShorteningCoverBehaviourModule::PlaceOverFreedCells(int newLength, NumberVector2 position) {
    const GridCoordinates freed{static_cast<int>(position.x), static_cast<int>(position.y)};
    if (m_direction == Direction::Left || m_direction == Direction::Right) {
        for (int row = 0; row < m_height; ++row) CreatePlaceholder(newLength, GridCoordinates{freed.x, m_bottomLeftCorner.y + row});
    } else {
        for (int column = 0; column < m_width; ++column) {
            CreatePlaceholder(newLength, GridCoordinates{m_bottomLeftCorner.x + column, freed.y});
        }
    }
}

void ShorteningCoverBehaviourModule::OnTransitionToRemovalAnim(bool immediate) {
    m_transitionToRemovalAnimation = true;
    if (immediate) PlayRemovalAnimation();
}

void ShorteningCoverBehaviourModule::PlayRemovalAnimation() {
    if (std::exchange(m_playingRemovalAnimation, true)) return;
    for (const LineDirectionAnimationPairing& pairing : m_behaviourExtraProxy.directionalRemoveAnimationPairings) {
        if (pairing.direction == m_direction) PlayInstead(EntityViewAnimation(pairing.animationID, pairing.animationLength, false));
    }
}

void ShorteningCoverBehaviourModule::OnFinishedAnimatingShortening() {
    if (m_shorteningCoverMono) m_shorteningCoverMono->OnStopShorteningCover();
}

void ShorteningCoverBehaviourModule::Update() {
    if (!m_playingRemovalAnimation) {
        ShorteningViewBehaviourModule::Update();
        return;
    }
    ScheduleUpdateNextFrame();
    ReportActivity();
    if (HasAnimation()) Animation().Update(Delta());
    if (HasAnimation() && !Animation().Complete()) return;
    Entity().Parent()->TryDestroy();
    Entity().TryDestroy();
}

void ShorteningCoverBehaviourModule::OnInvalidTapTriggered() {
    if (m_shorteningCoverMono) m_shorteningCoverMono->OnInvalidTapTriggered();
}

void ShorteningCoverBehaviourModule::OnEntityDestroyed(IEntity& entity) {
    ShorteningViewBehaviourModule::OnEntityDestroyed(entity);
    if (m_shorteningCoverMono) m_shorteningCoverMono->DestroyCover();
}

}  // namespace match3
