/*
 * Ties the members of the backend's manifest answers to their hyphenated keys, so that one
 * description per type is enough. A version's four fields are described once and reused by the
 * full manifest, while each of the two answers puts its payload under a single key. Every field
 * here has the Required style.
 */
#include "services/dlc/manifests/manifest_responses.h"

#include "engine/data/fields.h"

namespace dlc {

using engine::FieldStyle;

void ContentVersionModel::Describe(engine::Fields& f) {
    f("updated-at", updatedAt, FieldStyle::Required);
    f("game-code", gameCode, FieldStyle::Required);
    f("uuid", uuid, FieldStyle::Required);
    f("version-name", versionName, FieldStyle::Required);
}

void GameDLCManifestListResponse::Describe(engine::Fields& f) { f("versioned-manifests", versionedManifests, FieldStyle::Required); }

void AssetDataModel::Describe(engine::Fields& f) {
    f("device-type", deviceType, FieldStyle::Required);
    f("language", language, FieldStyle::Required);
    f("content-scale", contentScale, FieldStyle::Required);
    f("file-name", fileName, FieldStyle::Required);
    f("game-code", gameCode, FieldStyle::Required);
    f("link", link, FieldStyle::Required);
    f("md5", md5, FieldStyle::Required);
    f("size", size, FieldStyle::Required);
    f("uuid", uuid, FieldStyle::Required);
    f("processed", processed, FieldStyle::Required);
}

void ManifestDataModel::Describe(engine::Fields& f) {
    // Describe isn't virtual here and this one hides the base's, so without the call the four
    // version fields would be left out. They stand beside dlc-list in the same object, not nested.
    ContentVersionModel::Describe(f);
    f("dlc-list", dlcList, FieldStyle::Required);
    f("all-files-processed", allFilesProcessed, FieldStyle::Required);
}

void GameDLCManifestResponse::Describe(engine::Fields& f) { f("versioned-manifest", versionedManifest, FieldStyle::Required); }

}  // namespace dlc
