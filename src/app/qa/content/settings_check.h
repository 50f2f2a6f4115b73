#pragma once

#include "app/qa/content/names.h"

namespace settings {
struct DataModelClass;
}

namespace qa {

struct Content;

// Checks settings as the game would read them, what they call by name, and that whatever they sell has its price in the store and can be
// given to the player.
class SettingsCheck {
public:
    // What is for sale must have a price in the stores, and must not bring more goods than the ceremony after the purchase has places for.
    struct Market {
        Value prices;
        int placesForGoods = 0;
    };

    explicit SettingsCheck(const Content& content);

    // Checks the settings that come with the app.
    void CheckOwn(Problems& problems) const;
    // Checks one that comes from the backend. It counts only where its type is known and its priority is above that of the built-in one.
    void CheckRemote(const Value& setting, Problems& problems) const;

private:
    void CheckModel(const settings::DataModelClass& modelClass, const Value& json, Problems& problems) const;
    // Checks the names and numbers in any settings.
    void CheckValues(const Value& json, Problems& problems) const;
    void CheckPlayOn(Problems& problems) const;
    // The app's own settings of this kind. Its experiments are in a file of their own.
    Value Own(const settings::DataModelClass& modelClass) const;

    const Content& m_content;
    const Market m_market;
    Value m_own;
    std::vector<Named> m_named;
};

}  // namespace qa
