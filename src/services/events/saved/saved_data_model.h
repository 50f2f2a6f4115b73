#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/ordered.h"
#include "engine/data/described.h"
#include "engine/data/value.h"

namespace events {

class SavedDataModelFactory;

// One record of what an event remembers about the player.
class SavedDataModel : public engine::Described {
public:
    // The record's key in the saved game; an event's own record has the name of its class.
    virtual std::string Name() const = 0;
    // Called once the record's members are read. A record that contains other records revives them here.
    virtual void OnLoaded(const SavedDataModelFactory&) {}

    engine::Value Serialise() const;
};

// Knows the records by their names: the framework's own, and those of the game's events.
class SavedDataModelFactory {
public:
    SavedDataModelFactory() { Reset(); }

    // Leaves only the framework's own records.
    void Reset();
    template <std::derived_from<SavedDataModel> T>
    void Register() {
        Register([]() -> std::unique_ptr<SavedDataModel> { return std::make_unique<T>(); });
    }
    bool IsRegistered(std::string_view name) const { return m_savedDataModels.Contains(name); }

    // Reads a record; none, and logged, for an unknown name and for data that doesn't fit.
    std::unique_ptr<SavedDataModel> LoadSavedData(const std::string& name, const engine::Value& data) const;

private:
    using Create = std::unique_ptr<SavedDataModel> (*)();
    void Register(Create create);

    engine::OrderedMap<std::string, Create> m_savedDataModels;
};

}  // namespace events
