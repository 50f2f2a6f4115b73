#pragma once

#include <string>

#include "engine/base/ref.h"

namespace board {

enum class PropertyGroupColorEnum { None, Brown, Cyan, Magenta, Orange, Red, Yellow, Green, Blue };
enum class BoardContextTypeEnum { Standard, EndOfContent };

class IBoardInfo;
class IPropertyGroupInfo;

// A property on a board, whose deed the player can win.
class IPropertyInfo {
public:
    virtual ~IPropertyInfo() = default;
    virtual const IPropertyGroupInfo& Group() const = 0;
    virtual int IndexInGroup() const = 0;
    virtual int IndexOnBoard() const = 0;
    virtual std::string Name() const = 0;
    // Its identity in saved data: the group's abbreviation and its index there.
    virtual std::string Key() const = 0;
};

// The properties of one colour.
class IPropertyGroupInfo {
public:
    virtual ~IPropertyGroupInfo() = default;
    virtual const IBoardInfo& Board() const = 0;
    virtual PropertyGroupColorEnum GroupColor() const = 0;
    virtual std::string Name() const = 0;
    virtual std::string Abbreviation() const = 0;
    virtual int Count() const = 0;
    // None when there is no such index.
    virtual engine::Maybe<const IPropertyInfo> GetPropertyInfo(int index) const = 0;
};

// A board as it was authored.
class IBoardInfo {
public:
    virtual ~IBoardInfo() = default;
    // Theme and city: its identity in saved data.
    virtual std::string ID() const = 0;
    virtual std::string Theme() const = 0;
    virtual std::string City() const = 0;
    // The level that every property must reach for the board to be complete.
    virtual int TargetPropertyLevel() const = 0;
    virtual BoardContextTypeEnum BoardContextType() const = 0;
    virtual int PropertyGroupCount() const = 0;
    // None when there is no such index.
    virtual engine::Maybe<const IPropertyGroupInfo> GetPropertyGroupInfo(int index) const = 0;
    virtual int GetTotalPropertiesCount() const = 0;
    int GetTotalPropertiesCountForAllLevels() const { return GetTotalPropertiesCount() * TargetPropertyLevel(); }
};

// What holds on all boards.
class IGlobalBoardSettings {
public:
    virtual ~IGlobalBoardSettings() = default;
    // The highest level of a property.
    virtual int HousesRequiredForHotel() const = 0;
};

// Finds the boards.
class IBoardInfoService {
public:
    virtual ~IBoardInfoService() = default;
    virtual const IGlobalBoardSettings& GlobalBoardSettings() const = 0;
    // None when there is no such board.
    virtual engine::Maybe<const IBoardInfo> LoadBoardInfo(int index) = 0;
    virtual engine::Maybe<const IBoardInfo> LoadBoardInfo(const std::string& boardPathStem) = 0;
};

}  // namespace board
