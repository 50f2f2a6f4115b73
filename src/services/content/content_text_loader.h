#pragma once

#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/files/resource_loader.h"

namespace content {

// Reads JSON texts out of the content tree, where a pack may have put its own over the game's.
class ContentTextLoader : public foundation::IResourceLoader {
public:
    explicit ContentTextLoader(ContentAbstractionSystem& cas) : m_cas(cas) {}

    std::optional<std::string> LoadText(std::string_view path) const override { return m_cas.LoadAllText(std::string(path) + ".json"); }
    bool ReadText(std::string_view path, const engine::Assets::TextReader& read) const override {
        return m_cas.ReadText(std::string(path) + ".json", read);
    }

private:
    ContentAbstractionSystem& m_cas;
};

}  // namespace content
