#include <benchmark/benchmark.h>
#include <filesystem>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/platform/files.h"
#include "kit/content/content_service.h"
#include "kit/content/packs/pack_info_json_reader.h"

namespace {

constexpr int k_packs = 2000, k_filesPerPack = 50;

class Quality : public content::IClientQualityResolver {
    void InitForPlatform(content::ContentPlatform) override {}
    content::ContentQuality GetClientQuality() override { return content::ContentQuality::Medium; }
};

std::string PackName(int pack) { return "V1_ALL_ANY_UNI_LEVELS" + std::to_string(pack); }

// Makes packs whose files share folders; every tenth file replaces that of another pack.
std::string MakePacks() {
    const std::string folder = std::filesystem::temp_directory_path() / "bench_content";
    if (std::filesystem::exists(folder + "/" + PackName(k_packs - 1) + "/Info.json")) return folder;
    for (int pack = 0; pack < k_packs; ++pack) {
        content::PackInfo info;
        info.Name = PackName(pack);
        info.VirtualMap = std::make_unique<content::VirtualFolderInfo>();
        content::VirtualFolderInfo& levels =
            info.VirtualMap->AddSubFolder("DATA").AddSubFolder("LEVELS").AddSubFolder(std::to_string(pack / 20));
        for (int file = 0; file < k_filesPerPack; ++file) {
            const int owner = file % 10 == 0 ? pack / 20 * 20 : pack;
            auto resource = std::make_shared<content::VirtualResourceInfo>();
            resource->SetName("Level_" + std::to_string(owner * k_filesPerPack + file) + ".json");
            resource->SetFileSystemPath("LEVELS/" + resource->Name());
            resource->Pack = info.Name;
            resource->Priority = pack;
            levels.VirtualResources.Set(resource->Name(), resource);
        }
        std::filesystem::create_directories(folder + "/" + info.Name);
        engine::WriteFile(folder + "/" + info.Name + "/Info.json", content::PackInfoJsonReader::Write(info));
    }
    return folder;
}

struct Game {
    std::string folder = MakePacks();
    engine::Engine engine{{.assetFolder = folder + "/none", .dataFolder = folder + "/player", .isOffscreen = true, .isSilent = true}};
    content::BaseContentService content{engine, std::make_unique<Quality>()};

    void Populate() {
        std::vector<content::ContentCatalogPack> packs;
        for (int pack = 0; pack < k_packs; ++pack) packs.emplace_back(PackName(pack), "", folder + "/" + PackName(pack));
        const auto task = content.CatalogManager().PopulateFromContentCatalogPackList(std::move(packs));
        while (!task.IsCompleted()) engine.RunFrame(0);
    }
};

void CatalogueAllPacks(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto game = std::make_unique<Game>();
        state.ResumeTiming();
        game->Populate();
        state.PauseTiming();
        if (!game->content.CAS().GetVirtualResourceInfo("DATA/LEVELS/99/Level_99999.json")) state.SkipWithError("a file is missing");
        game.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(CatalogueAllPacks)->Unit(benchmark::kMillisecond);

void LookUpByPath(benchmark::State& state) {
    Game game;
    game.Populate();
    const std::string paths[] = {"DATA/LEVELS/0/Level_1.json", "DATA/LEVELS/50/Level_50001.json", "DATA/LEVELS/99/Level_99999.json"};
    std::size_t next = 0;
    for (auto _ : state) benchmark::DoNotOptimize(game.content.CAS().GetVirtualResourceInfo(paths[next++ % 3]));
}
BENCHMARK(LookUpByPath);

void ListForTheEngine(benchmark::State& state) {
    Game game;
    game.Populate();
    for (auto _ : state) {
        game.content.CAS().RemoveFromVirtualMap(nullptr);  // counts as a change, so that the map is built anew
        benchmark::DoNotOptimize(game.engine.GetAssets().ReadText("none"));
    }
}
BENCHMARK(ListForTheEngine)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
