/*
 * Creates the medallions of live events and game features and keeps their views by id.
 * SetupMedallions has to run first, because it stores the holders and services that the other
 * creating methods dereference. Later medallions come from repeated calls for events, from
 * refreshes of the features and from notifiers that report a medallion as available. Each of these
 * ways ends in AddViews.
 */
#include "game/hud/medallions/hud_medallions.h"

#include "game/events/core/game_brisa_event_service.h"
#include "game/framework/world_scene_services.h"
#include "game/hud/medallions/medallion_holders.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/config/game_feature_registry_service.h"

namespace hud {

void HUDMedallions::SetupMedallions(MedallionViewHolderMono& holders, world::WorldSceneServices& services) {
    m_holders = holders;
    m_services = services;
    // Factories are asked in the order of adding, so the one for events comes before those of the
    // features.
    m_medallionFactories.AddFactory(m_eventFactory);

    for (events::IEvent* event : services.gameBrisaEventService->GetAllEvents()) {
        if (event->StateCategory() == events::EventStateCategory::Active) TryCreateMedallionView(event->Id());
        // Events in other states are subscribed too, so that one whose medallion becomes available
        // later is still heard.
        if (auto* notifier = dynamic_cast<events::IMedallionAvailabilityNotifier*>(event)) {
            notifier->OnMedallionBecameAvailableEvent.Add(this, &HUDMedallions::OnEventMedallionBecameAvailable);
        }
    }
    CreateGameFeatureMedallions();
    m_medallionViews.Update();
}

void HUDMedallions::CreateGameFeatureMedallions() {
    m_services->signalProvider->Subscribe<RefreshMedallionSignal>(this, &HUDMedallions::OnRefreshMedallionSignalReceived);
    for (config::IGameFeature* feature : m_services->gameFeatureRegistryService->GameFeatures()) {
        auto* creator = dynamic_cast<IMedallionCreator*>(feature);
        if (!creator) continue;
        m_medallionFactories.AddFactory(creator->MedallionFactory());
        // Only a feature that got no medallion just now is listened to for a later one.
        if (TryCreateMedallionViewsOf(*creator)) continue;
        if (auto* notifier = dynamic_cast<events::IMedallionAvailabilityNotifier*>(feature)) {
            notifier->OnMedallionBecameAvailableEvent.Add(this, &HUDMedallions::TryCreateMedallionView);
        }
    }
}

void HUDMedallions::TryCreateEventMedallions() {
    for (const events::IEvent* event : m_services->gameBrisaEventService->GetAllEvents()) TryCreateMedallionView(event->Id());
}

void HUDMedallions::RefreshGameFeatureMedallions() {
    for (config::IGameFeature* feature : m_services->gameFeatureRegistryService->GameFeatures()) {
        auto* creator = dynamic_cast<IMedallionCreator*>(feature);
        if (!creator) continue;
        // An additive factory is asked even though its id has views, and is given the existing
        // ones so that it can answer with new ones alone. Other factories are asked only while the
        // id has none, as a second answer would add duplicates.
        if (creator->MedallionFactory().AdditiveCreationSupported() || !m_medallionViews.Contains(creator->MedallionIdentifier())) {
            TryCreateMedallionViewsOf(*creator);
        }
    }
}

void HUDMedallions::TryCreateMedallionView(const std::string& id) {
    if (m_medallionViews.Contains(id)) return;
    // The layout is worked out again only when a view was added, which keeps repeated calls
    // without a result cheap.
    if (AddViews(id, m_medallionFactories.TryCreateMedallionViews(id, *m_holders, *m_services, m_medallionViews)))
        m_holders->UpdateLayout();
}

// Views that the id already has are not checked here, so a caller that may come repeatedly must
// decide that first, as RefreshGameFeatureMedallions does.
bool HUDMedallions::TryCreateMedallionViewsOf(IMedallionCreator& creator) {
    const std::string id = creator.MedallionIdentifier();
    return AddViews(
        id, m_medallionFactories.TryCreateMedallionViewsWith(creator.MedallionFactory(), id, *m_holders, *m_services, m_medallionViews));
}

bool HUDMedallions::AddViews(const std::string& id, const MedallionViewList& views) {
    for (const auto& view : views) m_medallionViews.Add(id, view);
    return !views.empty();
}

void HUDMedallions::OnEventMedallionBecameAvailable(const std::string& eventId) {
    // The flag is set even if no medallion can be made now, or if the event already has one.
    m_hasNewlyAvailableMedallions = true;
    TryCreateMedallionView(eventId);
}

// Listening ends before the views go, so that no notification can add a view while they are being
// released.
void HUDMedallions::Release() {
    MarkDead();  // stops listening to events, features and signals
    m_medallionViews.Release();
}

}  // namespace hud
