/*
 * Data types for two backend answers: a list of content versions, and one version in full with its
 * files. The full manifest extends the version type, so both answers share the fields that
 * identify a version. Each answer has its own content type string and its own Describe.
 */
#pragma once

#include "engine/base/date_time.h"
#include "services/backend/core/responses.h"

// What the backend answers about the downloadable files of a content version.
namespace dlc {

struct ContentVersionModel {
    engine::DateTime updatedAt;
    std::string gameCode;
    std::string uuid;
    std::string versionName;

    void Describe(engine::Fields& f);
};

struct GameDLCManifestListResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.versioned.manifest-list.v1+json";

    std::vector<ContentVersionModel> versionedManifests;

    void Describe(engine::Fields& f);
};

struct AssetDataModel {
    std::vector<std::string> deviceType;
    std::vector<std::string> language;
    std::vector<std::string> contentScale;
    std::string fileName;
    std::string gameCode;
    std::string link;
    std::string md5;
    // Signed 64 bits also hold sizes beyond 2147483647, the limit of a 32-bit int.
    std::int64_t size = 0;
    std::string uuid;
    bool processed = false;

    void Describe(engine::Fields& f);
};

struct ManifestDataModel : ContentVersionModel {
    std::vector<AssetDataModel> dlcList;
    // A field of its own in the data; nothing here derives it from the processed flags in dlcList.
    bool allFilesProcessed = false;

    void Describe(engine::Fields& f);
};

struct GameDLCManifestResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.versioned.manifest.v1+json";

    ManifestDataModel versionedManifest;

    void Describe(engine::Fields& f);
};

}  // namespace dlc
