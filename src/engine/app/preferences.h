#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/value.h"
#include "engine/platform/staged_files.h"

namespace engine {

// Small settings of this device, kept in one JSON file. An unreadable file is set aside and counts as empty.
class Preferences {
public:
    explicit Preferences(std::string file);
    ~Preferences();

    bool Has(std::string_view key) const;
    int GetInt(std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetText(std::string_view key, std::string fallback = {}) const;

    void Set(std::string_view key, Value value);
    void Delete(std::string_view key);
    void DeleteAll();

    // Writes the settings; without this call, changes are written at the end. From now on they outlive the program, but for a dead
    // battery only after WaitForDevice. A failure is logged, and the next save tries again.
    void Save();
    void WaitForDevice() const { m_files.WaitForDevice(); }

private:
    bool TryReadNewest();

    std::string m_file;
    std::string m_nextFile;  // settings are saved here first, and then take the place of m_file
    StagedFiles m_files;
    Value m_values;
    bool m_isChanged = false;
};

}  // namespace engine
