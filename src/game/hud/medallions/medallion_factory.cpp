/*
 * Asks registered factories for medallions and turns their separate reports of interactive ones
 * into one event. While a factory is asked through MedallionFactories, its own report is held back
 * and the returned views are announced from here. When it is asked directly, its report is passed
 * on instead.
 */
#include "game/hud/medallions/medallion_factory.h"

#include "engine/base/undo.h"

namespace hud {

// The two interfaces are looked for separately: a view with one source raises the event with a
// list of one input, and a view with several sources raises it once with all of them. Views with
// neither are passed over.
bool MedallionFactory::TryTriggerInteractiveMedallionCreatedEvent(const MedallionViewList& views) {
    bool isAnyInteractive = false;
    for (const auto& view : views) {
        const auto* single = dynamic_cast<const IInteractiveMedallion*>(view.get());
        const auto* multiple = dynamic_cast<const IInteractiveMedallionMultipleSources*>(view.get());
        if (single) InteractiveMedallionCreatedEvent.Raise({&single->FlowInputComponent()});
        if (multiple) InteractiveMedallionCreatedEvent.Raise(multiple->FlowInputComponents());
        isAnyInteractive = isAnyInteractive || single || multiple;
    }
    return isAnyInteractive;
}

void MedallionFactories::AddFactory(IMedallionFactory& factory) {
    // The list keeps a plain pointer, so a factory must be there for as long as it is registered.
    m_medallionFactories.Add(&factory);
    factory.InteractiveMedallionCreatedEvent.Add(this, &MedallionFactories::OnFactoryCreatedInteractiveMedallion);
}

void MedallionFactories::RemoveFactory(IMedallionFactory& factory) {
    // The loop goes on until no entry of the factory is left, and takes back a subscription for
    // each entry removed, in case it was added more than once.
    while (m_medallionFactories.Remove(&factory)) {
        factory.InteractiveMedallionCreatedEvent.Remove(this, &MedallionFactories::OnFactoryCreatedInteractiveMedallion);
    }
}

MedallionViewList MedallionFactories::TryCreateMedallionViews(const std::string& identifier, MedallionViewHolderMono& holders,
                                                              world::WorldSceneServices& services, const MedallionViews& existing) {
    for (IMedallionFactory* factory : m_medallionFactories) {
        MedallionViewList views = TryCreateMedallionViewsWith(*factory, identifier, holders, services, existing);
        if (!views.empty()) return views;
    }
    return {};
}

MedallionViewList MedallionFactories::TryCreateMedallionViewsWith(IMedallionFactory& factory, const std::string& identifier,
                                                                  MedallionViewHolderMono& holders, world::WorldSceneServices& services,
                                                                  const MedallionViews& existing) {
    // A factory may raise its event during the call below. Without the flag, listeners would hear
    // of the same view twice: once forwarded, and once from the announcement after the call.
    m_iterating = true;
    // Resets the flag however the method is left. If it stayed set, later reports from factories
    // that are asked directly would be lost.
    const engine::Undo done([this] { m_iterating = false; });
    MedallionViewList views = factory.TryCreateMedallionViews(identifier, holders, services, existing);
    TryTriggerInteractiveMedallionCreatedEvent(views);
    return views;
}

void MedallionFactories::OnFactoryCreatedInteractiveMedallion(const engine::List<framework::IFlowInput*>& inputs) {
    if (!m_iterating) InteractiveMedallionCreatedEvent.Raise(inputs);
}

}  // namespace hud
