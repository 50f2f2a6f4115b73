#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/ordered.h"
#include "game/hud/medallions/medallion_interfaces.h"

namespace hud {

using MedallionViewList = engine::List<std::shared_ptr<IMedallionView>>;

// All medallions in the HUD, by their ids. A medallion that marks itself for destruction is released at the next update.
class MedallionViews {
public:
    bool Contains(std::string_view id) const { return m_medallionIdentifierToMedallionViewMap.Contains(id); }
    void Add(std::string_view id, std::shared_ptr<IMedallionView> view);
    void Remove(std::string_view id, std::shared_ptr<IMedallionView> view);

    void Update();
    void RefreshMedallion(std::string_view id);
    void Release();

    // The first medallion of this id that icons can fly to.
    engine::Maybe<presentation::ICeremonyStreamDestination> TryGetMedallionCeremonyStreamDestination(std::string_view id) const;

    // The medallions of a type in the order in which their ids came, without those that are marked for destruction: their objects may be
    // gone.
    template <class T>
    engine::List<T*> GetMedallionsOfType(const std::function<bool(const T&)>& predicate = {}) const {
        engine::List<T*> found;
        for (const auto& [id, views] : m_medallionIdentifierToMedallionViewMap) {
            for (const auto& view : views) {
                T* fitting = dynamic_cast<T*>(view.get());
                if (fitting && !view->IsMarkedForDestruction() && (!predicate || predicate(*fitting))) found.Add(fitting);
            }
        }
        return found;
    }

private:
    MedallionViewList m_activeViews;
    engine::OrderedMap<std::string, MedallionViewList> m_medallionIdentifierToMedallionViewMap;  // no list is empty
};

// Asks the medallions of an id to look at their feature again.
struct RefreshMedallionSignal {
    std::string MedallionIdentifier;
};

}  // namespace hud
