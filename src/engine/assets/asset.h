#pragma once

#include <string>

#include "engine/data/described.h"

namespace engine {

// Something loaded by its path and shared by all who use it: a template, a clip, a picture, a sound, a record of
// settings. Its name, the last part of the path, serves as a key in many places.
class Asset : public Described {
public:
    const std::string& Name() const { return m_name; }
    const std::string& Path() const { return m_path; }

    // When the described members are filled.
    virtual void OnLoaded() {}

private:
    friend class Assets;

    std::string m_path;
    std::string m_name;
};

}  // namespace engine
