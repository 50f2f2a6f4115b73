#include "match3/core/entities/pressable.h"

#include "match3/core/entities/children.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/modifiers.h"
#include "match3/dynamics/moves/move_option.h"
#include "match3/specials/pieces/special_module.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

bool IsAnyOf(SelfParentChildrenModes mode, std::initializer_list<SelfParentChildrenModes> modes) {
    return std::find(modes.begin(), modes.end(), mode) != modes.end();
}

}  // namespace

IEntityPressableModule::IEntityPressableModule(IEntity& entity, const EntityPressableSpecification* specification,
                                               const std::string& ruleName)
    : EntityUpdatingModuleBase(entity), m_specification(specification), m_moveOption(entity.Match().New<PressMoveOption>(*this)) {
    if (!ruleName.empty()) AddInhibitingModifiers(m_pressableCondition, entity, {&ruleName, 1});
}

void IEntityPressableModule::Initialise() {
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(Entity());
    if (!mixer || !m_specification) return;
    const EVDAnimationSpecification& settings = m_specification->animationViewDriver;
    if (!settings.active || settings.animationName.empty()) return;
    m_animationViewDriver = Entity().Match().New<EVDAnimation>(settings.animationName, settings, nullptr);
    m_animationViewDriver->SetActive(false);
    mixer->AddDriver(*m_animationViewDriver);
}

void IEntityPressableModule::OnAttachedToGrid() {
    const Maybe<IGridMoveOptions> options = Entity().Grid() ? Entity().Grid()->MoveOptions() : Maybe<IGridMoveOptions>();
    if (options) options->TryAddMoveOption(m_moveOption);
}

void IEntityPressableModule::OnDetachedFromGrid() {
    const Maybe<IGridMoveOptions> options = Entity().Grid() ? Entity().Grid()->MoveOptions() : Maybe<IGridMoveOptions>();
    if (options) options->TryRemoveMoveOption(m_moveOption);
}

void IEntityPressableModule::DebugDraw(IDebugDrawer& drawer) { m_moveOption.DebugDraw(drawer); }

PressResult IEntityPressableModule::TryPress() {
    if (m_specification && !m_specification->pressDownMode) GiveFeedback();
    if (m_isPressed || !Ready()) return {};
    const bool isGoingOff = Entity().Special() && Entity().Special()->IsGoingOff();
    OnPressed.Raise(Entity());
    m_isPressed = true;
    return {true, m_pressShouldConsumeMove && !isGoingOff};
}

PressResult IEntityPressableModule::TryPressDown() {
    if (m_specification && m_specification->pressDownMode) GiveFeedback();
    return {};
}

void IEntityPressableModule::GiveFeedback() {
    if (!m_specification) return;
    PlayInvalidTapAnimations();
    SendPressMessages();
}

void IEntityPressableModule::PlayInvalidTapAnimations() {
    using Mode = SelfParentChildrenModes;
    const Mode mode = m_specification->invalidTapAnimationPlayMode;
    if (IsAnyOf(mode, {Mode::Self, Mode::SelfAndChildren})) PlayInvalidTapAnimation({});
    if (IsAnyOf(mode, {Mode::Children, Mode::SelfAndChildren}) && Entity().Children()) {
        for (const IEntity* child : Entity().Children()->ChildEntities()) {
            if (child->Pressable()) child->Pressable()->PlayInvalidTapAnimation({});
        }
    }
    OnInvalidTapTriggeredEvent.Raise();
}

void IEntityPressableModule::PlayInvalidTapAnimation(std::optional<EntityViewAnimation> animationOverride) {
    if (m_invalidTapAnimationDisabled || !m_animationViewDriver || IsCovered()) return;
    auto& instance = EntityViewAnimationInstance::Play(
        Entity().Match(), animationOverride ? *std::move(animationOverride) : ChooseInvalidTapAnimation(), true);
    instance.SetNormalisedProgress(0, true);  // starts anew even if the last one is still shown
    m_animationViewDriver->SetActive(true);
    m_animationViewDriver->SetValue(instance);
    ScheduleUpdateNextFrame();
}

EntityViewAnimation IEntityPressableModule::ChooseInvalidTapAnimation() const {
    const int health = GetLargestRemainingHealth(Entity());
    const auto& overrides = m_specification->healthBasedAnimationOverrides;
    if (health >= 1 && health <= static_cast<int>(overrides.size())) return overrides[static_cast<std::size_t>(health - 1)];
    return ViewSpecificationUtils::CreateEntityViewAnimation(m_specification->animationViewDriver);
}

void IEntityPressableModule::Update() {
    if (!m_animationViewDriver || !m_animationViewDriver->Active()) return;
    EntityViewAnimationInstance& playing = *m_animationViewDriver->Value();
    if (playing.Complete()) {
        m_animationViewDriver->SetActive(false);
        return;
    }
    playing.Update(Delta());
    ScheduleUpdateNextFrame();
}

void IEntityPressableModule::SendPressMessages() {
    if (m_specification->avoidPressMessagesIfCovered && IsCovered()) return;
    const Maybe<IEntity> receiver = m_specification->passPressMessagesToParent ? Entity().Parent() : Entity();
    const Maybe<IEntityView> view = receiver ? TryGetMainView(*receiver) : Maybe<IEntityView>();
    if (!view) return;
    for (const std::string& message : m_specification->pressMessages) view->ProcessMessage(message);
}

const EVDAnimationSpecification* IEntityPressableModule::GetAnimationSpecification() const {
    return m_specification ? &m_specification->animationViewDriver : nullptr;
}

// Whether something on a higher layer lies in the entity's origin cell.
bool IEntityPressableModule::IsCovered() const {
    IEntity& entity = Entity();
    const Maybe<IGridLocation> location =
        entity.Grid() ? entity.Grid()->TryGetLocation(entity.Position().Coordinates()) : Maybe<IGridLocation>();
    if (!location) return false;
    const bool allowChildren = m_specification && m_specification->allowPressMessagesIfCoveredByChildren;
    return std::any_of(location->AllUnits().begin(), location->AllUnits().end(), [&](const IEntityUnit* unit) {
        const bool isOwnChild = unit->Entity().Parent().Get() == &entity;
        return unit->Entity().Layer() > entity.Layer() && !(allowChildren && isOwnChild);
    });
}

}  // namespace match3
