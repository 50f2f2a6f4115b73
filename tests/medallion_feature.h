/*
 * Puts a timed medallion on the HUD for a feature whose public fields a test sets freely. The same
 * object is the feature, the creator and the factory, so asking it for its factory leads back to
 * TryCreateMedallionViews, which builds the scene object and its view. The view holds a reference
 * to the feature and reads its fields whenever it is asked, so the feature must outlive its views.
 * Once `isAvailable` is false no new view is made, and an existing one removes itself at its next
 * Refresh.
 */
#pragma once

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/framework/world_scene_services.h"
#include "game/hud/medallions/medallion_factory.h"
#include "game/hud/medallions/medallion_input.h"
#include "game/hud/medallions/timed_medallion.h"
#include "game/world/flow/small_popups.h"
#include "rules/config/game_feature_registry_service.h"

// A game feature that is nothing but its medallion. A tap opens the popup of the player who has no dice.
class MedallionFeature : public config::IGameFeature,
                         public hud::IMedallionCreator,
                         public hud::MedallionFactory,
                         public events::IMedallionAvailabilityNotifier {
public:
    class View : public hud::TimedMedallionView, public hud::IInteractiveMedallion {
    public:
        View(hud::TimedMedallionMono& mono, const MedallionFeature& feature, const world::WorldSceneServices& services)
            : TimedMedallionView(mono, *services.timeProvider, *services.localisationService, k_eventEndedLocaKey), m_feature(feature) {}

        engine::SceneObject& Object() const { return m_mono->Object(); }
        const std::string& MedallionId() const override { return m_feature.id; }
        int MedallionPriority() const override { return m_feature.priority; }
        // The result is used unchecked, so there must be an input among the children.
        // TryCreateMedallionViews adds the Button before it makes the view.
        framework::IFlowInput& FlowInputComponent() const override { return *Object().FindInChildren<framework::IFlowInput>(); }

        // Does nothing while the feature is available. Otherwise the medallion is taken down first
        // and its scene object last, as Object() is reached through `m_mono`.
        void Refresh() override {
            if (m_feature.isAvailable) return;
            DestroyMedallion();
            Object().Destroy();
        }

    protected:
        engine::DateTime EndTime() const override { return m_feature.end; }

    private:
        const MedallionFeature& m_feature;
    };

    std::string id;
    int priority = 0;
    engine::DateTime end;
    hud::MedallionHudAlignmentEnum side = hud::MedallionHudAlignmentEnum::Left;
    bool isAvailable = true;
    // The view that was made last; each successful call of TryCreateMedallionViews replaces it.
    engine::Ref<View> view;

    std::string MedallionIdentifier() const override { return id; }
    hud::IMedallionFactory& MedallionFactory() override { return *this; }
    bool CanShowMedallion() const override { return isAvailable; }

    hud::MedallionViewList TryCreateMedallionViews(const std::string& identifier, hud::MedallionViewHolderMono& holders,
                                                   world::WorldSceneServices& services, const hud::MedallionViews&) override {
        // An empty list is the answer to another feature's identifier as well as to a feature that
        // isn't available.
        if (identifier != id || !isAvailable) return {};
        // The holder on that side has to be a column: the cast to a reference throws std::bad_cast
        // for any other kind.
        auto& column = dynamic_cast<hud::ColumnMedallionHolder&>(holders.GetHolder(side));
        const auto original = services.stage->GetEngine().GetAssets().Load<engine::Template>("WORLD/HUD/TimedMedallion");
        engine::SceneObject& object = services.stage->Create(*original, &column.Object());
        object.FindChild("Event")->Add<Button>();

        // The column, the event and the returned list all get this same view. The event is
        // triggered last, when the medallion is already in its column.
        const auto made = std::make_shared<View>(*object.Find<hud::TimedMedallionMono>(), *this, services);
        view = *made;
        column.AddMedallionToHolder(*made);
        TryTriggerInteractiveMedallionCreatedEvent({made});
        return {made};
    }

private:
    // Decides what follows a tap: a new out-of-dice state, created in `services.life`.
    struct Button : hud::FIEventMedallion {
        engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) override {
            return services.life->New<world::FSOutOfDice>(services);
        }
    };
};
