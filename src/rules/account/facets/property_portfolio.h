#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"

namespace board {
enum class PropertyGroupColorEnum;
class IBoardInfo;
class IGlobalBoardSettings;
class IPropertyGroupInfo;
class IPropertyInfo;
}  // namespace board

namespace account {

class GameAccount;

enum class AddPropertyResultEnum { Duplicate, GroupStarted, GroupProgressed, GroupCompleted, BoardCompleted, PropertyLevelIncreased };

// The deeds that the player has won. A board is completed in tiers: when all its groups are complete, their deeds are turned
// into a higher level of everything, and collecting begins anew.
class GameAccountPropertyPortfolio : public engine::Living {
public:
    static constexpr const char* k_hasLandedTag = "PTPpSn";  // the account's tag once its player has landed on a street

    // What a deed was won by.
    struct Context {
        static constexpr const char* k_duplicatesTargetReached = "Duplicates Target Reached";
        static constexpr const char* k_stoppedOnProperty = "Stopped On Property";
        static constexpr const char* k_teleportedToProperty = "Teleported To Property";
        static constexpr const char* k_goSpinner = "Go Spinner";
        static constexpr const char* k_initialPortfolio = "Initial Portfolio";
    };
    struct AddPropertyResult {
        bool isNew = false;  // whether the player lacked the deed in the present tier
        AddPropertyResultEnum result{};
    };

    GameAccountPropertyPortfolio(GameAccount& account, const board::IGlobalBoardSettings& globalBoardSettings)
        : m_gameAccount(account), m_globalBoardSettings(globalBoardSettings) {}

    // Listeners hear the deed, what came of it, and what it was won by.
    engine::Listeners<const board::IPropertyInfo&, AddPropertyResultEnum, std::string_view> OnPropertyAdded;

    // A deed that the player holds already raises its property's level.
    AddPropertyResult TryAddProperty(const board::IPropertyInfo& property, std::string_view context);
    // Ends the tier of a board whose groups are all complete.
    void ConsolidateCompletedBoard(const board::IBoardInfo& board);
    void ClearAllData(const board::IBoardInfo& board);

    bool HasPropertyAtCurrentLevel(const board::IPropertyInfo& property) const;
    bool HasPropertyGroupAtCurrentLevel(const board::IPropertyGroupInfo& group) const;
    bool HasBoardAtCurrentLevel(const board::IBoardInfo& board) const;
    int GetNumberOfPropertyGroupsOwnedAtCurrentLevel(const board::IBoardInfo& board) const;
    int GetNumberOfPropertiesOwnedForGroupAtCurrentLevel(const board::IPropertyGroupInfo& group) const;
    int GetTotalNumberOfPropertiesOwnedAtCurrentLevel(const board::IBoardInfo& board) const;
    // The number of deeds that the player holds of each group, by the group's abbreviation.
    engine::OrderedMap<std::string, int> GetIterationProgressDescriptionAtCurrentLevel(const board::IBoardInfo& board) const;

    // The number of completed tiers.
    int GetBoardLevel(const board::IBoardInfo& board) const;
    int GetTotalNumberOfPropertiesOwnedForAllLevels(const board::IBoardInfo& board) const;
    int PropertiesUntilCompletion(const board::IBoardInfo& board) const;

    // The property's own level, its group's and its board's together; none when that is 0.
    std::optional<int> TryGetPropertyLevel(const board::IPropertyInfo& property) const;
    // The levels of all properties together.
    std::optional<int> TryGetTotalPropertyLevel(const board::IBoardInfo& board) const;

    void AddDuplicates(const board::IBoardInfo& board, int numberOfDuplicates);
    int GetNumberDuplicatesForBoard(const board::IBoardInfo& board) const;
    // Takes away duplicate deeds. When there are not as many, it is false, and nothing changes.
    bool TryConsumeDuplicates(const board::IBoardInfo& board, int amount);

private:
    int GetLevel(const std::string& key) const;
    void RaiseLevel(const std::string& key);
    void ConsolidateCompletedPropertyGroup(const board::IPropertyGroupInfo& group);

    GameAccount& m_gameAccount;
    const board::IGlobalBoardSettings& m_globalBoardSettings;
};

// The buildings of the city that the player owns.
class GameAccountBuildingPortfolio {
public:
    explicit GameAccountBuildingPortfolio(GameAccount& account) : m_gameAccount(account) {}

    // Recording a building that doesn't exist is an error.
    void RecordBuildingOwnership(board::PropertyGroupColorEnum colour, int viewIndex);
    bool IsBuildingOwned(board::PropertyGroupColorEnum colour, int viewIndex) const;
    bool IsBuildingOwned(const std::string& uniqueBuildingIdentifier) const;
    void ClearAll();

private:
    GameAccount& m_gameAccount;
};

}  // namespace account
