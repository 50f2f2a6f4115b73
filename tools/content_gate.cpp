#include <filesystem>
#include <fmt/core.h>

#include "app/bootstrap/game_client_quality_resolver.h"
#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/base/enum_names.h"
#include "kit/content/content_service.h"
#include "services/content/content_dlc_service.h"
#include "services/content/gates/content_gater.h"
#include "services/settings/iremote_settings_service.h"
#include "stand_ins/downloads/folder_dlc_service.h"

namespace {

constexpr const char* k_help = R"(Waits at a content gate while packs arrive, and shows how far they are.
  content_gate FOLDER REQUEST [BYTES-PER-SECOND] [FAILING-FILE FAILURES]...

The folder holds the packs as archives, each called by its pack's name, "_" and anything else: they are served as if they
were downloaded. The request says what to wait for, such as CORE or "*". After the third failure a pack gives up, until the
device is online again, which happens here after ten seconds.
)";

class Settings : public settings::IRemoteSettingsService {
    engine::Maybe<const settings::GameSettingsDataModel> FindDataModel(const std::type_info&) const override { return nullptr; }
};

class OnePlace : public content::IContentNavigationMapProvider {
public:
    content::ContentNavigationNode& GetRootNode() override { return m_root; }

private:
    content::ContentNavigationNode m_root{"", nullptr, true, nullptr};
};

class NothingElse : public content::BaseBackgroundContentPrioritizer {
    using BaseBackgroundContentPrioritizer::BaseBackgroundContentPrioritizer;
    content::VirtualContentDependency CreateVirtualContentDependency() override {
        return content::VirtualContentDependency("BackgroundDownloading");
    }
};

class Downloads : public content::BaseContentDLCService {
public:
    Downloads(content::BaseContentService& content, dlc::IDLCService& server, Settings& settings, engine::Engine& engine)
        : BaseContentDLCService(content, server, content.BuildInfoProvider(), settings), m_engine(engine) {
        OnCreated();
    }

private:
    std::unique_ptr<content::IContentNavigationMapProvider> CreateContentNavigationMapProvider() override {
        return std::make_unique<OnePlace>();
    }
    std::unique_ptr<content::BaseBackgroundContentPrioritizer> CreateBackgroundContentPrioritizer() override {
        return std::make_unique<NothingElse>(ContentService().CatalogManager(), Priorities(), m_engine.GetAssets());
    }

    engine::Engine& m_engine;
};

void Show(float seconds, const content::ContentGater& gater, Downloads& downloads) {
    fmt::print("{:5.1f} s  gate {:3.0f} %", seconds, gater.ContentGate()->Progress() * 100);
    for (const std::string& pack : downloads.ContentService().CatalogManager().GetAllPackNames()) {
        const auto status = downloads.AvailabilityManager().GetPackAvailability(pack);
        fmt::print("   {} {} {:.0f} %", pack, engine::EnumName(status.State), status.Progress * 100);
    }
    fmt::print("\n");
}

}  // namespace

int main(int count, char** texts) {
    if (count < 3) {
        fmt::print(stderr, "{}", k_help);
        return 2;
    }
    engine::Engine engine({.isOffscreen = true, .isSilent = true});
    stand_ins::FolderDLCService::Options options{.sourceFolder = texts[1], .installFolder = engine.GetFolders().Cache() + "/content_gate"};
    std::filesystem::remove_all(options.installFolder);
    if (count > 3) options.bytesPerSecond = std::atof(texts[3]);
    for (int i = 4; i + 1 < count; i += 2) options.failures.Set(texts[i], std::atoi(texts[i + 1]));

    stand_ins::FolderDLCService server(options);
    Settings settings;
    content::BaseContentService content(engine, std::make_unique<bootstrap::GameClientQualityResolver>(engine));
    Downloads downloads(content, server, settings, engine);
    downloads.Initialize();
    content::VirtualContentDependency needs("Demo");
    needs.AddRequest(content::VirtualPackDependency(texts[2], 1));
    content::ContentGater gater(downloads);
    gater.Init("Gate", needs, true);

    for (int frame = 0; frame < 1200 && !gater.Resolved(); ++frame) {
        if (frame % 10 == 0) Show(static_cast<float>(frame) / 20, gater, downloads);
        if (frame == 200) downloads.OnReconnected();
        server.Update(0.05f);
        gater.UpdateGate();
    }
    fmt::print("{}\n{}", gater.Resolved() ? "The gate is open." : "The gate stayed shut.",
               content.CAS().GetVirtualMapStructureString(true));
}
