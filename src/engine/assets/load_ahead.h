#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

namespace engine {

class Asset;
class Assets;

// Loads assets before somebody needs them, with all that they refer to, and holds them as long as it lives. It goes from file to file, so
// that no frame notices.
class LoadAhead {
public:
    LoadAhead(Assets& assets, const std::vector<std::string>& paths);

    // Loads the next file; false when all are there.
    bool Step();

private:
    struct File {
        std::string path;
        std::optional<std::string> bytes;  // once it has been looked through
    };

    void Add(const std::string& path);
    void AddReferences(const std::string& text);

    Assets& m_assets;
    std::unordered_set<std::string> m_others;  // all files that haven't been met yet
    std::vector<File> m_open;                  // the last one is next: what a file refers to comes before it
    std::vector<std::shared_ptr<Asset>> m_held;
};

}  // namespace engine
