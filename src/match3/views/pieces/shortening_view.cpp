#include "match3/views/pieces/shortening_view.h"

#include "match3/blockers/shortening_entity.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

ShorteningViewBehaviourModule::ShorteningViewBehaviourModule(IEntity& entity) : EntityBehaviourModule(entity) {
    entity.OnEntityDestroyedEvent.Add(this, &ShorteningViewBehaviourModule::OnEntityDestroyed);
}

void ShorteningViewBehaviourModule::SetupFromParentModule(IEntity& entity) {
    const Maybe<IEntity> parent = entity.Parent();
    const auto line = parent ? TryGetBehaviourModule<ShorteningEntityBehaviourModule>(*parent) : Maybe<ShorteningEntityBehaviourModule>();
    if (!line) return;
    line->OnUpdateVisualProgress.Add(this, &ShorteningViewBehaviourModule::UpdateShorteningLength);
    line->OnInitialiseShorteningEntity.Add(this, &ShorteningViewBehaviourModule::SetShorteningLength);
    m_direction = line->LineDirection();
    m_maxLength = std::max(line->MaxLineLength(), 1);
}

void ShorteningViewBehaviourModule::SetupShorteningAnimation(const EVDAnimationSpecification& specification, IEntity& entity,
                                                             const Pairings& pairings) {
    const auto pairing = std::find_if(pairings.begin(), pairings.end(), [this](const auto& one) { return one.direction == m_direction; });
    if (pairing != pairings.end()) m_shorteningAnimationPairing = *pairing;
    if (!TryGetAnimationMixer(entity)) return;
    if (m_animationViewDriver) m_animationViewDriver->LeaveMixer();
    auto& animation = entity.Match().New<EntityViewAnimationInstance>(
        EntityViewAnimation(m_shorteningAnimationPairing.animationID, m_shorteningAnimationPairing.animationLength, false));
    m_animationViewDriver = AddAnimationDriver(entity, "Shortening/Growing", specification, animation);
}

EntityViewAnimationInstance& ShorteningViewBehaviourModule::Animation() const { return *m_animationViewDriver->Value(); }
Number ShorteningViewBehaviourModule::Progress() const { return HasAnimation() ? Animation().Progress() : 0; }
void ShorteningViewBehaviourModule::SetProgress(Number progress) {
    if (HasAnimation()) Animation().SetNormalisedProgress(progress);
}
void ShorteningViewBehaviourModule::PlayInstead(EntityViewAnimation animation) {
    if (!HasAnimation()) return;
    m_animationViewDriver->SetValue(EntityViewAnimationInstance::Play(Entity().Match(), std::move(animation), false));
}
void ShorteningViewBehaviourModule::ReportActivity() { Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None); }
Number ShorteningViewBehaviourModule::AsProgress(int cells) const { return static_cast<Number>(cells) / static_cast<Number>(m_maxLength); }

void ShorteningViewBehaviourModule::SetShorteningLength(int length) {
    m_initialLineLength = length;
    const bool isFromBeginning = m_shorteningAnimationPairing.playAnimationFromBeginning;
    m_targetAnimationProgress = isFromBeginning ? 0 : AsProgress(m_maxLength - length);
    m_completedAnimationProgress = m_removalAnimationProgress = isFromBeginning ? AsProgress(length) : 1;
    SetProgress(m_targetAnimationProgress);
}

void ShorteningViewBehaviourModule::UpdateShorteningLength(int newLength, NumberVector2) {
    const int reference = m_shorteningAnimationPairing.playAnimationFromBeginning ? m_initialLineLength : m_maxLength;
    m_targetAnimationProgress = AsProgress(reference - newLength);
}

void ShorteningViewBehaviourModule::SendUpdateLengthMessages(const std::vector<std::string>& messages) const {
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    if (!view) return;
    for (const std::string& message : messages) view->ProcessMessage(message);
}

void ShorteningViewBehaviourModule::CreatePlaceholder(int, NumberVector2 position) {
    const Maybe<IGrid> grid = Entity().Grid();
    const Maybe<IEntity> placeholder = grid ? grid->EntityFactory().TryCreateEntity(m_placeholderEntityType) : Maybe<IEntity>();
    if (!placeholder) return;
    PlaceOnGrid(*placeholder, *grid, position);
    m_placeholderEntities.push_back({*placeholder, m_targetAnimationProgress});
}

void ShorteningViewBehaviourModule::OnEntityDestroyed(IEntity&) {
    for (const PlaceholderEntity& placeholder : m_placeholderEntities) {
        TryEndLifecycle(placeholder.entity, EntityLifecycleEndFlagsEnum::None);
    }
}

void ShorteningViewBehaviourModule::Update() {
    ScheduleUpdateNextFrame();
    if (!HasAnimation()) return;
    if (Progress() < m_targetAnimationProgress) {
        Animation().SetTimeRate(1);
        Animation().Update(Delta());
        // a clip of no length stops at once, and so counts as having reached the target
        if (Animation().Rate() == 0) SetProgress(m_targetAnimationProgress);
        PassPlaceholders();
        ReportActivity();
    } else if (Progress() >= m_completedAnimationProgress) {
        OnTransitionToRemovalAnim(false);
    } else {
        Animation().SetTimeRate(0);
    }
}

// Lets the clip pass the cells that it has left. It halts at each until the placeholder there is destroyed.
void ShorteningViewBehaviourModule::PassPlaceholders() {
    for (std::size_t i = 0; i < m_placeholderEntities.size(); ++i) {
        const PlaceholderEntity placeholder = m_placeholderEntities[i];
        if (!placeholder.entity.Valid() || placeholder.progress > Progress()) continue;
        SetProgress(placeholder.progress);
        TryEndLifecycle(placeholder.entity, EntityLifecycleEndFlagsEnum::None);
        if (m_highestSeenPlaceholderValue < placeholder.progress) {
            OnFinishedAnimatingShortening();
            m_highestSeenPlaceholderValue = placeholder.progress;
        }
        if (m_targetAnimationProgress >= m_removalAnimationProgress) OnTransitionToRemovalAnim(true);
    }
}

}  // namespace match3
