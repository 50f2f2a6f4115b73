#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/assets.h"
#include "kit/foundation/json.h"

namespace foundation {

// Texts that are built into the game, by their path without extension.
class IResourceLoader {
public:
    virtual ~IResourceLoader() = default;

    // The text at that path; none when there is no such text.
    virtual std::optional<std::string> LoadText(std::string_view path) const = 0;

    // Reads a T from the text at that path; a new T when there is no such text.
    template <class T>
    T DeserializeTextAsset(std::string_view path, const std::function<void()>& onNotFound) const {
        if (const std::optional<std::string> text = LoadText(path)) return Json::Deserialize<T>(*text);
        onNotFound();
        return T();
    }
};

class EngineResourceLoader : public IResourceLoader {
public:
    explicit EngineResourceLoader(const engine::Assets& assets) : m_assets(assets) {}

    std::optional<std::string> LoadText(std::string_view path) const override { return m_assets.ReadText(path); }

private:
    const engine::Assets& m_assets;
};

}  // namespace foundation
