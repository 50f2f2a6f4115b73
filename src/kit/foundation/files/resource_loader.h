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
    // Hands the text at that path to `read`. When `read` throws, it gets the text that the first one covers. False when there is no
    // such text.
    virtual bool ReadText(std::string_view path, const engine::Assets::TextReader& read) const {
        const std::optional<std::string> text = LoadText(path);
        if (text) read(*text);
        return text.has_value();
    }

    // Reads a T from the text at that path; a new T when there is no such text.
    template <class T>
    T DeserializeTextAsset(std::string_view path, const std::function<void()>& onNotFound) const {
        T value;
        if (!ReadText(path, [&](const std::string& text) { value = Json::Deserialize<T>(text); })) onNotFound();
        return value;
    }
};

class EngineResourceLoader : public IResourceLoader {
public:
    explicit EngineResourceLoader(const engine::Assets& assets) : m_assets(assets) {}

    std::optional<std::string> LoadText(std::string_view path) const override { return m_assets.ReadText(path); }
    bool ReadText(std::string_view path, const engine::Assets::TextReader& read) const override { return m_assets.ReadText(path, read); }

private:
    const engine::Assets& m_assets;
};

}  // namespace foundation
