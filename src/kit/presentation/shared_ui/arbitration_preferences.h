#pragma once

#include <memory>

#include "engine/base/list.h"
#include "engine/data/described.h"
#include "kit/framework/arbitration/arbitration_manager.h"

namespace presentation {

// A screen's wish for an element of whichever HUD its scene has, as it stands in the screen's template.
class IArbitrationPreferences : public engine::Described {};

using ArbitrationPreferencesList = engine::List<std::shared_ptr<IArbitrationPreferences>>;

// A wish to show (true) or hide an element of one scene's HUD.
template <class SharedUITypes>
class HUDArbitrationPreferences : public IArbitrationPreferences {
public:
    using Preferences = framework::ArbitrationPreferences<SharedUITypes, int, bool>;

    HUDArbitrationPreferences() = default;
    explicit HUDArbitrationPreferences(Preferences preferences) : m_preferences(std::move(preferences)) {}

    const Preferences& Get() const { return m_preferences; }
    void Describe(engine::Fields& f) override { m_preferences.Describe(f); }

private:
    Preferences m_preferences{.id = SharedUITypes::Currency};
};

// Has the wishes of a screen, usually from its template.
class IArbitrationPreferencesProvider {
public:
    virtual ~IArbitrationPreferencesProvider() = default;
    virtual const ArbitrationPreferencesList& ArbitrationPreferences() const = 0;
};

}  // namespace presentation
