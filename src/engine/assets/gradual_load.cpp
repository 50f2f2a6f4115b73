#include "engine/assets/gradual_load.h"

#include "engine/assets/assets.h"

namespace engine {

void GradualLoad::LoadNext() {
    constexpr int k_filesAtOnce = 40;
    const int revision = m_assets.Revision();
    if (std::exchange(m_revision, revision) != revision) {
        m_loaded.clear();
        m_seen.clear();
        m_open = {{m_path, {}}};
    }
    m_isComplete = m_open.empty();
    for (int loaded = 0; loaded < k_filesAtOnce && !m_open.empty();) {
        File file = std::move(m_open.back());
        m_open.pop_back();
        if (file.text) {
            m_loaded.push_back(m_assets.LoadAny(file.path, std::move(file.text)));
            ++loaded;
        } else if (m_seen.insert(file.path).second && !m_assets.HeldAt(file.path)) {
            Open(file.path);
        }
    }
}

// Puts what the asset is made of before it. It names each part by its path, a text of its own.
void GradualLoad::Open(const std::string& path) {
    const std::optional<std::string> text = m_assets.ReadText(path);
    if (!text) return;
    m_open.push_back({path, text});
    if (!text->starts_with('{')) return;
    for (std::size_t start = text->find('"'); start != text->npos;) {
        const std::size_t end = text->find('"', start + 1);
        if (end == text->npos) return;
        std::string part = text->substr(start + 1, end - start - 1);
        if (part.find('/') != part.npos) m_open.push_back({std::move(part), {}});
        start = text->find('"', end + 1);
    }
}

void GradualLoad::ReleaseNext() {
    constexpr int k_assetsAtOnce = 100;
    for (int i = 0; i < k_assetsAtOnce && !m_loaded.empty(); ++i) m_loaded.pop_back();
}

}  // namespace engine
