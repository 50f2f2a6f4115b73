#include "match3/views/bridge/null_entity_view.h"

#include "engine/assets/assets.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/specials/behaviours/travel_settings.h"

namespace match3 {

namespace {

// Says how fast a view without a picture sends off pieces that fly to others.
class UnseenFlight : public engine::Living, public ITravelSettingsHandler {
public:
    explicit UnseenFlight(const TravelSettings& settings) : m_settings(settings) {}
    const TravelSettings& Settings() const override { return m_settings; }

private:
    TravelSettings m_settings;
};

// Stands in for what shows the two merged specials of a combination, so that the combination takes as long as with a picture.
class UnseenComboHandler : public engine::Living, public IAttachingSpecialComboHandler {
public:
    void AttachActiveMergingEntity(IEntity&) override {}
    void AttachPassiveMergingEntity(IEntity&) override {}
    void DetachActiveMergingEntity(IEntity&) override {}
    void DetachPassiveMergingEntity(IEntity&) override {}
};

}  // namespace

Maybe<IEntityView> NullEntityViewFactory::TryCreateEntityView(const EntitySpecification& specification) {
    const std::string viewType = specification.view ? specification.view->type : "";
    if (!m_components.Find(viewType)) m_components.Set(viewType, MakeComponents(viewType));
    return m_match.New<NullEntityView>(*m_components.Find(viewType));
}

NullEntityViewFactory::Components NullEntityViewFactory::MakeComponents(const std::string& viewType) {
    Components components{&m_targetHandler};
    const auto prefab = m_assets && !viewType.empty() ? m_assets->Load<engine::Template>("Match/Views/" + viewType) : nullptr;
    const engine::SceneObject* const original = prefab ? prefab->Original() : nullptr;
    if (!original) return components;
    if (const auto flight = original->Find<ITravelSettingsHandler>()) components.push_back(&m_match.New<UnseenFlight>(flight->Settings()));
    if (original->Find<IAttachingSpecialComboHandler>()) components.push_back(&m_match.New<UnseenComboHandler>());
    return components;
}

}  // namespace match3
