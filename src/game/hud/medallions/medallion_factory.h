#pragma once

#include <string>

#include "engine/base/living.h"
#include "game/hud/medallions/medallion_views.h"
#include "rules/hud/medallions/medallion_creator.h"

namespace world {
struct WorldSceneServices;
}

namespace hud {

class MedallionViewHolderMono;

// Makes the medallions of an event's id or of a feature's identifier.
class IMedallionFactory {
public:
    virtual ~IMedallionFactory() = default;

    // Whether the factory is asked again while its id has medallions, and answers with the new ones only.
    virtual bool AdditiveCreationSupported() const { return false; }
    // The medallions for an identifier; empty when the factory has none for it, or not now.
    virtual MedallionViewList TryCreateMedallionViews(const std::string& identifier, MedallionViewHolderMono& holders,
                                                      world::WorldSceneServices& services, const MedallionViews& existing) = 0;

    // Raised with the buttons of new medallions, so that the idle board can listen to them.
    engine::Listeners<const engine::List<framework::IFlowInput*>&> InteractiveMedallionCreatedEvent;
};

class MedallionFactory : public engine::Living, public IMedallionFactory {
protected:
    // Tells of new medallions; false when none of them can be tapped.
    bool TryTriggerInteractiveMedallionCreatedEvent(const MedallionViewList& views);
};

// Asks factories in turn; the first that has medallions wins. Listeners hear once of every new medallion, also when its factory was
// asked by somebody else.
class MedallionFactories : public MedallionFactory {
public:
    void AddFactory(IMedallionFactory& factory);
    void RemoveFactory(IMedallionFactory& factory);

    MedallionViewList TryCreateMedallionViews(const std::string& identifier, MedallionViewHolderMono& holders,
                                              world::WorldSceneServices& services, const MedallionViews& existing) override;
    // Asks only the given factory for medallions.
    MedallionViewList TryCreateMedallionViewsWith(IMedallionFactory& factory, const std::string& identifier,
                                                  MedallionViewHolderMono& holders, world::WorldSceneServices& services,
                                                  const MedallionViews& existing);

private:
    void OnFactoryCreatedInteractiveMedallion(const engine::List<framework::IFlowInput*>& inputs);

    engine::List<IMedallionFactory*> m_medallionFactories;
    bool m_iterating = false;
};

}  // namespace hud
