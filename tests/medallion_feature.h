#pragma once

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/framework/world_scene_services.h"
#include "game/world/flow/small_popups.h"
#include "game/world_ui/medallions/medallion_factory.h"
#include "game/world_ui/medallions/medallion_input.h"
#include "game/world_ui/medallions/timed_medallion.h"
#include "rules/config/game_feature_registry_service.h"

// A game feature that is nothing but its medallion. A tap opens the popup of the player who has no dice.
class MedallionFeature : public config::IGameFeature,
                         public world_ui::IMedallionCreator,
                         public world_ui::MedallionFactory,
                         public events::IMedallionAvailabilityNotifier {
public:
    class View : public world_ui::TimedMedallionView, public world_ui::IInteractiveMedallion {
    public:
        View(world_ui::TimedMedallionMono& mono, const MedallionFeature& feature, const world::WorldSceneServices& services)
            : TimedMedallionView(mono, *services.timeProvider, *services.localisationService, k_eventEndedLocaKey), m_feature(feature) {}

        engine::SceneObject& Object() const { return m_mono->Object(); }
        const std::string& MedallionId() const override { return m_feature.id; }
        int MedallionPriority() const override { return m_feature.priority; }
        framework::IFlowInput& FlowInputComponent() const override { return *Object().FindInChildren<framework::IFlowInput>(); }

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
    world_ui::MedallionHudAlignmentEnum side = world_ui::MedallionHudAlignmentEnum::Left;
    bool isAvailable = true;
    engine::Ref<View> view;

    std::string MedallionIdentifier() const override { return id; }
    world_ui::IMedallionFactory& MedallionFactory() override { return *this; }
    bool CanShowMedallion() const override { return isAvailable; }

    world_ui::MedallionViewList TryCreateMedallionViews(const std::string& identifier, world_ui::MedallionViewHolderMono& holders,
                                                        world::WorldSceneServices& services, const world_ui::MedallionViews&) override {
        if (identifier != id || !isAvailable) return {};
        auto& column = dynamic_cast<world_ui::ColumnMedallionHolder&>(holders.GetHolder(side));
        const auto original = services.stage->GetEngine().GetAssets().Load<engine::Template>("WORLD/HUD/TimedMedallion");
        engine::SceneObject& object = services.stage->Create(*original, &column.Object());
        object.FindChild("Event")->Add<Button>();

        const auto made = std::make_shared<View>(*object.Find<world_ui::TimedMedallionMono>(), *this, services);
        view = *made;
        column.AddMedallionToHolder(*made);
        TryTriggerInteractiveMedallionCreatedEvent({made});
        return {made};
    }

private:
    struct Button : world_ui::FIEventMedallion {
        engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) override {
            return services.life->New<world::FSOutOfDice>(services);
        }
    };
};
