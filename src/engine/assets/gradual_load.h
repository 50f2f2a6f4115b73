#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

namespace engine {

class Asset;
class Assets;

// Loads an asset that is made of many others, such as a scene, over many frames, and holds them all. A file is loaded when all that it is
// made of is there, and the whole has a frame of its own, so none takes long.
class GradualLoad {
public:
    GradualLoad(Assets& assets, std::string path) : m_assets(assets), m_path(std::move(path)) {}

    // Loads the next files: many small or a few large ones, so that what moves on the screen goes on. They are the same on a slow device as
    // on a quick one, so that a game takes the same course on both. When a pack has come or gone, it begins anew and takes twice as many at
    // once, so that it ends though pack after pack arrives.
    void LoadNext();
    // Takes more at once from now on, where an early end matters more than short frames.
    void Hurry() {
        m_filesAtOnce *= 5;
        m_isWholeLeft = false;
    }
    // Leaves out the whole asset itself, whose frame is the longest, until somebody calls Hurry.
    void LeaveWhole() { m_isWholeLeft = true; }
    // Whether LoadNext found nothing more to do.
    bool IsComplete() const { return m_isComplete; }
    // Lets go of some of what it holds, for that takes time, too.
    void ReleaseNext();

private:
    struct File {
        std::string path;
        std::optional<std::string> text;  // the file's text, once the assets that it names are queued
    };

    void Open(const std::string& path);
    void AddParts(const std::string& text);

    Assets& m_assets;
    const std::string m_path;
    int m_revision = 0;      // the assets' revision when the load began
    int m_filesAtOnce = 20;  // small files that one call of LoadNext loads; a large one counts as several
    bool m_isWholeLeft = false;
    bool m_isComplete = false;
    std::vector<File> m_open;  // files that are still to be loaded; the last one is taken next
    std::unordered_set<std::string> m_seen;
    std::vector<std::shared_ptr<Asset>> m_loaded;
};

}  // namespace engine
