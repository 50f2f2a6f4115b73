/*
 * Offers downloadable files by version, where a version is an entry under "dlc" in the content
 * files. Listing a version's files also publishes them, which is what lets GetFile find them by
 * name later. ListVersions and GetManifest both go through FilesOfVersion and then
 * DescribeVersion, which remembers the last list of files in dlc_versions to tell when a version
 * has changed.
 */
#include "kit/foundation/files/digest.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::download_routes {

namespace {

// The id is computed from the name alone, so it needs no storage and stays the same after a
// restart.
std::string UuidOf(const std::string& version) { return foundation::HexText(foundation::Md5::Of("dlc/" + version)); }

Array FilesOfVersion(const Call& call, const std::string& version) {
    ContentFiles& content = call.GetServer().Content();
    const Array any{Value("any")};
    Array files;
    for (const std::string& name : content.List("dlc/" + version)) {
        const PublishedFile file = content.Publish("dlc/" + version + "/" + name);
        // The MD5 doubles as the file's id, so changed contents bring a new id. This list is also
        // what DescribeVersion compares, so a change to these fields counts as a change of the
        // version.
        files.push_back(Object{{"device-type", any},
                               {"language", any},
                               {"content-scale", any},
                               {"file-name", file.name},
                               {"game-code", k_gameCode},
                               {"link", file.link},
                               {"md5", file.md5},
                               {"size", file.size},
                               {"uuid", file.md5},
                               {"processed", true}});
    }
    return files;
}

// Describes a version of the downloads. Its time moves on whenever the files have changed since it was last asked for.
Value DescribeVersion(const Call& call, const std::string& version, const Array& files) {
    // Unchanged files fail the WHERE and keep the old time. Otherwise the time must rise even
    // within one second: with 1000 stored and a change at 1000, max(1000, 1001) gives 1001.
    call.Db().Run(R"(INSERT INTO dlc_versions VALUES (?1, ?2, ?3)
                     ON CONFLICT DO UPDATE SET files = ?2, updated = max(?3, updated + 1) WHERE files != ?2)",
                  {version, files, call.Now().ToUnixSeconds()});
    const std::int64_t updated = call.Db().First("SELECT updated FROM dlc_versions WHERE name = ?", {version})->Integer("updated");
    return Object{{"updated-at", engine::DateTime::FromUnixSeconds(updated).ToText()},
                  {"game-code", k_gameCode},
                  {"uuid", UuidOf(version)},
                  {"version-name", version}};
}

Answer ListVersions(Call& call) {
    PlayerOf(call);
    const auto wanted = call.Filter("version_name");
    Array versions;
    for (const std::string& version : call.GetServer().Content().List("dlc")) {
        // A filter that matches nothing yields an empty list, not a 404.
        if (!wanted || version == *wanted) versions.push_back(DescribeVersion(call, version, FilesOfVersion(call, version)));
    }
    return call.Reply(MediaType("versioned.manifest-list.v1"), Object{{"versioned-manifests", versions}});
}

Answer GetManifest(Call& call) {
    PlayerOf(call);
    for (const std::string& version : call.GetServer().Content().List("dlc")) {
        // A hash can't be turned back into a name, so each version's id is computed and compared.
        if (UuidOf(version) != call.Argument("uuid")) continue;
        const Array files = FilesOfVersion(call, version);
        Value manifest = DescribeVersion(call, version, files);
        manifest.Set("dlc-list", files);
        // The switch governs only this overall flag; the files' own "processed" stays true.
        manifest.Set("all-files-processed", call.GetServer().Switch("all-files-processed"));
        return call.Reply(MediaType("versioned.manifest.v1"), Object{{"versioned-manifest", manifest}});
    }
    throw Refusal(404, "There is no such version");
}

Answer GetFile(Call& call) {
    ContentFiles& content = call.GetServer().Content();
    // The game's built-in manifest names files before anybody has asked for a version.
    if (!content.FindPublished(call.Argument("name"))) {
        // The returned lists are dropped, as only the publishing matters here. The name is then
        // looked up afresh.
        for (const std::string& version : content.List("dlc")) FilesOfVersion(call, version);
    }
    const auto file = content.FindPublished(call.Argument("name"));
    if (!file) throw Refusal(404, "There is no such file");
    return {.headers = {{"Content-Type", "application/octet-stream"}}, .file = *file};
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables("CREATE TABLE IF NOT EXISTS dlc_versions (name TEXT PRIMARY KEY, files TEXT NOT NULL, updated INTEGER NOT NULL)");
    routes.Switch("all-files-processed", true, "Whether the manifests of downloadable content are ready for use");
    routes.Get("/dlc/versions", ListVersions);
    routes.Get("/dlc/versions/{uuid}", GetManifest);
    routes.Get("/files/{name}", GetFile);
});

}  // namespace

}  // namespace stand_ins::download_routes
