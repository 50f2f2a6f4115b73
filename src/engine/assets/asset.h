#pragma once

#include <string>

#include "engine/data/described.h"

namespace engine {

class AssetReader;
class Value;

// Something loaded by its path and shared by all who use it: a template, a clip, a picture, a sound, a record of
// settings. Its name, the last part of the path, serves as a key in many places.
class Asset : public Described {
public:
    const std::string& Name() const { return m_name; }
    const std::string& Path() const { return m_path; }

    // Fills the described members from the file's data. Overridden by kinds that need more or check what they got.
    virtual void Read(const Value& data, AssetReader& reader);
    // Called when the asset has been read.
    virtual void OnLoaded() {}
    // Called when the game ends: lets go of other assets, which may hold this one.
    virtual void Release() {}

private:
    friend class Assets;

    std::string m_path;
    std::string m_name;
};

}  // namespace engine
