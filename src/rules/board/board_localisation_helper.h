#pragma once

#include <string>

namespace foundation {
class LocalisationManager;
}

namespace board {

class IBoardInfo;
class IPropertyInfo;
class ITileInfo;

// The names of streets, stations and works as the player reads them: those of the board's theme, or else the default ones.
class BoardLocalisationHelper {
public:
    explicit BoardLocalisationHelper(foundation::LocalisationManager& localisationManager) : m_localisationManager(localisationManager) {}

    // A tile's name; only properties, utilities and railways have one.
    std::string GetLocalisedTileName(const ITileInfo& tileInfo) const;
    std::string GetPropertyName(const IPropertyInfo& propertyInfo) const;
    static std::string GetPropertyLocaKey(const IPropertyInfo& propertyInfo, bool isDefault);

private:
    std::string GetLocalisedName(const std::string& openKey, const IBoardInfo& board) const;

    foundation::LocalisationManager& m_localisationManager;
};

}  // namespace board
