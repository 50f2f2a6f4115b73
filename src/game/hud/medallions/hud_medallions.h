/*
 * Keeps the medallion factories and views of a HUD together, and borrows the holders and services
 * that SetupMedallions is given. Factories produce views, which are then filed by the id of their
 * event or feature.
 */
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "game/hud/medallions/brisa_event_medallion_factory.h"

namespace hud {

// Sees to it that every live event and every game feature that wants a medallion has one.
class HUDMedallions : public engine::Living {
public:
    // Kinds should be added before SetupMedallions, or the active events find no kind in that
    // first round.
    void AddEventMedallionKind(std::unique_ptr<EventMedallionKind> kind) { m_eventFactory.AddKind(std::move(kind)); }
    void SetupMedallions(MedallionViewHolderMono& holders, world::WorldSceneServices& services);

    // Makes medallions for events that have none; cheap enough for every frame.
    void TryCreateEventMedallions();
    void RefreshGameFeatureMedallions();
    void Release();

    MedallionViews& Views() { return m_medallionViews; }
    MedallionFactories& Factories() { return m_medallionFactories; }
    // Nothing in this class clears the flag; whoever reacts to it resets it through the setter.
    bool HasNewlyAvailableMedallions() const { return m_hasNewlyAvailableMedallions; }
    void SetHasNewlyAvailableMedallions(bool has) { m_hasNewlyAvailableMedallions = has; }

private:
    void CreateGameFeatureMedallions();
    void TryCreateMedallionView(const std::string& id);
    bool TryCreateMedallionViewsOf(IMedallionCreator& creator);
    // Files all views under the one id; false when the list is empty.
    bool AddViews(const std::string& id, const MedallionViewList& views);
    void OnEventMedallionBecameAvailable(const std::string& eventId);
    void OnRefreshMedallionSignalReceived(const RefreshMedallionSignal& signal) {
        m_medallionViews.RefreshMedallion(signal.MedallionIdentifier);
    }

    engine::Ref<MedallionViewHolderMono> m_holders;
    engine::Maybe<world::WorldSceneServices> m_services;
    // It stands before m_medallionFactories, which keeps a pointer to it, and so is destroyed
    // after it.
    BrisaEventMedallionFactory m_eventFactory;
    MedallionFactories m_medallionFactories;
    MedallionViews m_medallionViews;
    bool m_hasNewlyAvailableMedallions = false;
};

}  // namespace hud
