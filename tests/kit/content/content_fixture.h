#pragma once

#include <filesystem>
#include <gmock/gmock.h>
#include <zip.h>

#include "engine/app/engine.h"
#include "engine/platform/files.h"
#include "kit/content/content_service.h"
#include "kit/content/packs/pack_info_json_reader.h"
#include "kit/content/tree/virtual_utils.h"
#include "log_lines.h"
#include "temp_folder.h"

inline void WriteZip(const std::string& path, const std::vector<std::pair<std::string, std::string>>& files) {
    zip_t* const zip = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const auto& [name, text] : files) {
        zip_file_add(zip, name.c_str(), zip_source_buffer(zip, text.data(), text.size(), 0), 0);
    }
    zip_close(zip);
}

// A content system over a folder in which a test makes its packs.
class ContentFixture : public testing::Test {
protected:
    class Quality : public content::IClientQualityResolver {
    public:
        void InitForPlatform(content::ContentPlatform) override {}
        content::ContentQuality GetClientQuality() override { return content::ContentQuality::Medium; }
    };

    // A pack that the test puts together, file by file.
    class PackMaker {
    public:
        PackMaker(std::string folder, std::string name) : m_folder(std::move(folder)) {
            m_info.Name = std::move(name);
            m_info.VirtualMap = std::make_unique<content::VirtualFolderInfo>();
        }

        PackMaker& Data(const std::string& path, const std::string& text, int priority) {
            Write("Data/" + path, text);
            Record(path, priority);
            return *this;
        }
        PackMaker& Asset(const std::string& path, const std::string& text, int priority, const std::string& bundle) {
            Write("AssetBundles/" + bundle + "/" + path, text);
            content::VirtualResourceInfo& record = Record(path, priority);
            record.Type = content::VirtualResourceType::AssetBundleResource;
            record.AssetBundle = content::VirtualResourceInfo::AssetBundleInfo{bundle};
            m_info.AssetBundles[bundle];
            return *this;
        }
        content::AssetBundleInfo& Bundle(const std::string& name) { return m_info.AssetBundles[name]; }
        // Writes the pack's info, and returns the pack's folder.
        std::string Done() {
            Write("Info.json", content::PackInfoJsonReader::Write(m_info));
            return m_folder;
        }

    private:
        content::VirtualResourceInfo& Record(const std::string& path, int priority) {
            auto info = content::VirtualUtils::CreateSkeletonVirtualResourcePathFromString(path, true);
            content::VirtualResourceInfo& record = *info.VirtualResource();
            record.SetFileSystemPath(path);
            record.Pack = m_info.Name;
            record.Priority = priority;
            m_info.VirtualMap->Merge(info.VirtualRoot(), content::VirtualConflictMode::FailOnExisting, false);
            content::VirtualFolderInfo* folder = m_info.VirtualMap.get();
            const auto parts = content::VirtualUtils::SplitVirtualPath(path);
            for (std::size_t i = 0; i + 1 < parts.size(); ++i) folder = folder->VirtualSubFolders.At(parts[i]).get();
            return *folder->VirtualResources.At(parts.back());
        }
        void Write(const std::string& path, const std::string& text) const {
            std::filesystem::create_directories(std::filesystem::path(m_folder + "/" + path).parent_path());
            engine::WriteFile(m_folder + "/" + path, text);
        }

        std::string m_folder;
        content::PackInfo m_info;
    };

    PackMaker MakePack(const std::string& name) { return {folder.Path() + "/" + name, name}; }

    // Puts the packs of these names into the catalog, with their folders.
    void Populate(const std::vector<std::string>& names) {
        std::vector<content::ContentCatalogPack> packs;
        for (const std::string& name : names) packs.emplace_back(name, name, folder.Path() + "/" + name);
        catalog.PopulateFromContentCatalogPackList(std::move(packs));
    }

    LogLines log;
    TempFolder folder;
    engine::Engine engine{{.assetFolder = folder.Path() + "/app", .dataFolder = folder.Path() + "/player", .isOffscreen = true}};
    content::BaseContentService service{engine, std::make_unique<Quality>()};
    content::ContentAbstractionSystem& cas = service.CAS();
    content::ContentCatalogManager& catalog = service.CatalogManager();
    content::ContentPackManager& packs = service.PackManager();
};
