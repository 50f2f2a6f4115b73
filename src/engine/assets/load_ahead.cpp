/*
 * Walks the references between assets depth first with a stack: a file is read and searched for
 * quoted paths, the new ones go on top of it, and it is loaded once they are done.
 */
#include "engine/assets/load_ahead.h"

#include "engine/assets/assets.h"

namespace engine {

LoadAhead::LoadAhead(Assets& assets, const std::vector<std::string>& paths) : m_assets(assets) {
    for (std::string& path : assets.List("")) m_others.insert(std::move(path));
    for (const std::string& path : paths) Add(path);
}

void LoadAhead::Add(const std::string& path) {
    // Erasing the path admits each file only once, so files that name each other can't queue
    // forever; quoted texts that aren't listed paths drop out here too.
    if (m_others.erase(path) > 0) m_open.push_back({path, {}});
}

// An asset names others by their paths, each a text of its own.
void LoadAhead::AddReferences(const std::string& text) {
    if (!text.starts_with('{')) return;
    for (std::size_t start = text.find('"'); start != text.npos;) {
        const std::size_t end = text.find('"', start + 1);
        if (end == text.npos) return;
        if (end - start > 1) Add(text.substr(start + 1, end - start - 1));
        start = text.find('"', end + 1);
    }
}

bool LoadAhead::Step() {
    if (m_open.empty()) return false;
    if (const std::size_t place = m_open.size() - 1; !m_open[place].bytes) {
        std::string bytes = m_assets.ReadText(m_open[place].path).value_or("");
        AddReferences(bytes);
        // Reached by index, since the pushes in AddReferences may move the elements.
        m_open[place].bytes = std::move(bytes);
        if (m_open.size() - 1 > place) return true;
    }
    const File file = std::move(m_open.back());
    m_open.pop_back();
    if (auto asset = m_assets.LoadAny(file.path, file.bytes)) m_held.push_back(std::move(asset));
    return true;
}

}  // namespace engine
