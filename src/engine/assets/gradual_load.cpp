#include "engine/assets/gradual_load.h"

#include <algorithm>

#include "engine/assets/assets.h"

namespace engine {

void GradualLoad::LoadNext() {
    constexpr int k_mostAtOnce = 10'000;
    constexpr std::size_t k_smallFile = 5'000;  // bytes; a larger one counts as several
    const int revision = m_assets.Revision();
    if (std::exchange(m_revision, revision) != revision) {
        m_loaded.clear();
        m_seen.clear();
        m_open = {{m_path, {}}};
        m_filesAtOnce = std::min(m_filesAtOnce * 2, k_mostAtOnce);
    }
    int loaded = 0;
    while (loaded < m_filesAtOnce && !m_open.empty()) {
        const bool isWhole = m_open.size() == 1 && m_open.back().text;
        if (isWhole && (m_isWholeLeft || loaded > 0)) break;
        File file = std::move(m_open.back());
        m_open.pop_back();
        if (file.text) {
            loaded += 1 + static_cast<int>(file.text->size() / k_smallFile);
            m_loaded.push_back(m_assets.LoadAny(file.path, std::move(file.text)));
        } else if (m_seen.insert(file.path).second && !m_assets.HeldAt(file.path)) {
            Open(file.path);
        }
    }
    m_isComplete = loaded == 0 && m_open.empty();
}

// Opens a file and queues the assets that it is made of before it. They are found as texts in it that are paths of assets.
void GradualLoad::Open(const std::string& path) {
    std::optional<std::string> text;
    try {
        text = m_assets.ReadText(path);
    } catch (const std::exception&) {
        return;  // the error is reported when the whole is loaded; another file may stand in by then
    }
    if (!text) return;
    const std::size_t place = m_open.size();
    m_open.push_back({path, {}});
    if (text->starts_with('{')) AddParts(*text);
    m_open[place].text = std::move(text);
}

void GradualLoad::AddParts(const std::string& text) {
    for (std::size_t start = text.find('"'); start != text.npos;) {
        const std::size_t end = text.find('"', start + 1);
        if (end == text.npos) return;
        const std::string_view part(text.data() + start + 1, end - start - 1);
        if (part.find('/') != part.npos) m_open.push_back({std::string(part), {}});
        start = text.find('"', end + 1);
    }
}

void GradualLoad::ReleaseNext() {
    constexpr int k_assetsAtOnce = 100;
    for (int i = 0; i < k_assetsAtOnce && !m_loaded.empty(); ++i) m_loaded.pop_back();
}

}  // namespace engine
