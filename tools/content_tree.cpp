#include <fmt/core.h>
#include <iostream>

#include "app/bootstrap/game_client_quality_resolver.h"
#include "engine/app/engine.h"
#include "engine/draw/pictures/sprite.h"
#include "kit/content/content_service.h"
#include "kit/content/packs/app_pack.h"

namespace {

constexpr const char* k_help = R"(Shows the tree of files that the game sees when these packs are mounted over its own.
  content_tree [PACK]... [--load PATH]...

A pack is a folder with an "Info.json". Each path is loaded, and again after each pack has been taken away, the last one
first: so one sees whose file stands behind whose. Try
  content_tree tools/sample_pack --load Icons/Coin.png --load Database/mtf_en.json
)";

class Viewer {
public:
    explicit Viewer(engine::Engine& engine) : m_content(engine, std::make_unique<bootstrap::GameClientQualityResolver>(engine)) {
        content::AppPack::Mount(m_content.PackManager(), engine.Options().assetFolder);
    }

    void Mount(const std::string& path) {
        if (engine::Guarded(path, [&] { m_content.PackManager().AddPackWithPath(path); })) m_mounted.push_back(path);
    }

    void Show(const std::vector<std::string>& paths) {
        std::cout << m_content.CAS().GetVirtualMapStructureString(true);
        while (!paths.empty()) {
            std::cout << "\nWith " << (m_mounted.empty() ? "the game's own files" : m_mounted.back()) << " on top:\n";
            for (const std::string& path : paths) std::cout << "  " << path << ": " << Load(path) << "\n";
            if (m_mounted.empty()) return;
            m_content.PackManager().RemovePackWithPath(m_mounted.back(), true);
            m_mounted.pop_back();
        }
    }

private:
    std::string Load(const std::string& path) {
        content::ContentAbstractionSystem& files = m_content.CAS();
        const auto resource = files.GetVirtualResourceInfo(path);
        if (!resource) return "nothing";
        std::string what = "can't be shown";
        engine::Guarded(path, [&] {
            if (const auto sprite = path.ends_with(".png") ? files.LoadAsset<engine::Sprite>(path) : nullptr) {
                what = fmt::format("a picture of {} x {} pixels", sprite->Size().x, sprite->Size().y);
            } else if (resource->CanLoadAsData()) {
                const std::string text = files.LoadAllText(path).value_or("");
                what = std::to_string(text.size()) + " bytes, " + text.substr(0, 60);
                std::replace(what.begin(), what.end(), '\n', ' ');
            }
        });
        return what + " (from " + resource->Pack + ")";
    }

    content::BaseContentService m_content;
    std::vector<std::string> m_mounted;
};

}  // namespace

int main(int count, char** texts) {
    std::vector<std::string> packs, paths;
    for (int i = 1; i < count; ++i) {
        const std::string text = texts[i];
        if (text == "--load" && i + 1 < count) {
            paths.emplace_back(texts[++i]);
        } else if (text.starts_with("-")) {
            std::cerr << k_help;
            return 2;
        } else {
            packs.push_back(text);
        }
    }
    engine::Engine engine({.isOffscreen = true, .isSilent = true});
    Viewer viewer(engine);
    for (const std::string& pack : packs) viewer.Mount(pack);
    viewer.Show(paths);
}
