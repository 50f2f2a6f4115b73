/*
 * Finds content in the tester's folder and then in the project's, and publishes it as files named
 * by their checksum. Publish compares a signature of the source with the table published and calls
 * Pack only when the source has changed or the published file is gone. Pack writes the file, or an
 * archive of a folder, and records it; FindPublished later finds it by name.
 */
#include "stand_ins/server/content_files.h"

#include <filesystem>
#include <fmt/core.h>
#include <set>
#include <zip.h>

#include "engine/platform/files.h"
#include "kit/content/packs/content_utils.h"
#include "kit/foundation/files/digest.h"
#include "kit/foundation/files/file_system.h"
#include "stand_ins/server/hosts.h"
#include "stand_ins/server/server.h"

namespace stand_ins {

namespace fs = std::filesystem;

namespace {

const RouteArea s_contentFiles([](Routes& routes) {
    // The path is the key, so a path has one row, and the REPLACE in Pack overwrites that of the
    // previous version.
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS published (
        path TEXT PRIMARY KEY, signature TEXT NOT NULL, name TEXT NOT NULL, md5 TEXT NOT NULL, size INTEGER NOT NULL))");
    routes.Switch("withdrawn", Array{}, "Content that is not offered, such as [\"settings/Lives.json\", \"events/Race\"]");
});

// The set is sorted, whereas directory iteration has no defined order. Both the signature and the
// bytes of an archive depend on this order. A single file comes back as a set of one.
std::set<fs::path> FilesOf(const fs::path& source) {
    if (!fs::is_directory(source)) return {source};
    std::set<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(source)) {
        if (entry.is_regular_file()) files.insert(entry.path());
    }
    return files;
}

// A checksum of names, sizes and dates, which changes whenever one of the files does.
std::string SignatureOf(const fs::path& source) {
    foundation::Md5 sum;
    for (const fs::path& file : FilesOf(source)) {
        // The path includes the root folder, so a tester's file that takes the place of the
        // project's changes the signature even if size and date agree.
        sum.Add(fmt::format("{} {} {}\n", file.string(), fs::file_size(file), fs::last_write_time(file).time_since_epoch().count()));
    }
    return foundation::HexText(sum.Finish());
}

// Writes the archive with fixed dates, so that the same files give the same bytes on every machine: the built-in manifest names
// archives by their hash.
void WriteArchive(const fs::path& folder, const fs::path& archive) {
    // A DOS date holds the years since 1980 from bit 9, the month from bit 5 and the day below:
    // 1980 + 44, month 1, day 1.
    constexpr zip_uint16_t k_dosDate = (44 << 9) | (1 << 5) | 1;  // 2024-01-01
    // If an error is thrown on the way, zip_discard drops the archive without writing it.
    std::unique_ptr<zip_t, decltype(&zip_discard)> zip(zip_open(archive.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr), &zip_discard);
    if (!zip) throw engine::Error("Can't write " + archive.string());
    for (const fs::path& file : FilesOf(folder)) {
        zip_source_t* source = zip_source_file(zip.get(), file.c_str(), 0, 0);
        const zip_int64_t index = source ? zip_file_add(zip.get(), file.lexically_relative(folder).c_str(), source, 0) : -1;
        if (index < 0) {
            // The archive takes over the source only when adding succeeds; until then it must be
            // freed here.
            zip_source_free(source);
            throw engine::Error(zip_strerror(zip.get()));
        }
        const auto entry = static_cast<zip_uint64_t>(index);
        zip_file_set_dostime(zip.get(), entry, 0, k_dosDate, 0);
        // Fixed attributes keep the file permissions of this machine out of the archive's bytes.
        zip_file_set_external_attributes(zip.get(), entry, 0, ZIP_OPSYS_DOS, 0);
        // Stored entries don't depend on how a version of the compression library packs them.
        zip_set_file_compression(zip.get(), entry, ZIP_CM_STORE, 0);
    }
    // The files are read only now, so errors in reading them show up here. A successful close
    // frees the handle, hence the release after it; after a failed one zip_discard still has to.
    if (zip_close(zip.get()) != 0) throw engine::Error(zip_strerror(zip.get()));
    zip.release();
}

}  // namespace

ContentFiles::ContentFiles(Server& server, std::string contentFolder, const std::string& dataFolder)
    : m_server(server),
      m_projectFolder(std::move(contentFolder)),
      m_testerFolder(dataFolder + "/content"),
      m_publishedFolder(dataFolder + "/published") {}

// The tester's folder is searched first, so this is also true when the project has content at the
// same path.
bool ContentFiles::IsOfTester(const std::string& path) const { return Find(path).value_or("").starts_with(m_testerFolder); }

std::string ContentFiles::ProjectFolder() {
    // Climbs from the executable's folder to the root. The empty result, when nothing is found, is
    // skipped by List and Find.
    for (fs::path folder = fs::read_symlink("/proc/self/exe"); folder.has_relative_path(); folder = folder.parent_path()) {
        if (fs::is_directory(folder / "stand_in_content")) return folder / "stand_in_content";
    }
    return {};
}

std::vector<std::string> ContentFiles::List(const std::string& folder) const {
    if (!content::ContentUtils::StaysInFolder(folder)) return {};
    const Value withdrawn = m_server.Switch("withdrawn");
    std::set<std::string> names;
    for (const std::string& root : {m_testerFolder, m_projectFolder}) {
        if (root.empty() || !fs::is_directory(fs::path(root) / folder)) continue;
        for (const auto& entry : fs::directory_iterator(fs::path(root) / folder)) {
            const std::string name = entry.path().filename();
            // The switch names whole entries, such as "events/Race". Only listing heeds it: Find
            // doesn't look at it.
            if (std::ranges::count(withdrawn.AsArray(), Value(folder + "/" + name)) == 0) names.insert(name);
        }
    }
    return {names.begin(), names.end()};
}

std::optional<std::string> ContentFiles::Find(const std::string& path) const {
    // System calls read a path only up to a zero byte, so a path that contains one could name
    // another file than the one asked for.
    if (!content::ContentUtils::StaysInFolder(path) || path.find('\0') != std::string::npos) return std::nullopt;
    std::error_code ignored;
    for (const std::string& root : {m_testerFolder, m_projectFolder}) {
        if (!root.empty() && fs::exists(root + "/" + path, ignored)) return root + "/" + path;
    }
    return std::nullopt;
}

std::string ContentFiles::Existing(const std::string& path) const {
    const auto file = Find(path);
    if (!file) throw Refusal(404, "There is no content called " + path);
    return *file;
}

Value ContentFiles::ReadJson(const std::string& path) const {
    return ReadOwn(path, [&] { return engine::ParseJson(engine::ReadFile(Existing(path)).value_or("")); });
}

void ContentFiles::Put(const std::string& path, std::string_view bytes) {
    // Saves into the tester's folder, where Find looks first, so the new file hides the project's
    // one and leaves it unchanged.
    foundation::UnencryptedFileSystem(m_testerFolder).SaveFile(path, bytes);
}

PublishedFile ContentFiles::Publish(const std::string& path) {
    const std::string source = Existing(path);
    const std::string signature = SignatureOf(source);
    const auto find = [&] { return m_server.Db().First("SELECT * FROM published WHERE path = ? AND signature = ?", {path, signature}); };
    if (const auto known = find(); !known || !FindPublished(known->Text("name"))) Pack(path, source, signature);
    // Pack has just written this row if it was missing, under the same path and signature, so the
    // second search finds it.
    const Row row = *find();
    return {row.Text("name"), fmt::format("{}/files/{}", hosts::k_content, row.Text("name")), row.Text("md5"), row.Integer("size")};
}

void ContentFiles::Pack(const std::string& path, const std::string& source, const std::string& signature) {
    const fs::path folder = m_publishedFolder;
    // The file is built under this name and renamed when complete, so its final name never shows a
    // half-written file. FindPublished turns down names that begin with a dot, and so this one.
    const fs::path unfinished = folder / ".unfinished";
    const bool isArchive = fs::is_directory(source);
    fs::create_directories(folder);
    if (isArchive) {
        WriteArchive(source, unfinished);
    } else {
        fs::copy_file(source, unfinished, fs::copy_options::overwrite_existing);
    }
    const std::string md5 = foundation::UnencryptedFileSystem(folder).CalculateFileChecksum(".unfinished");
    const std::string extension = isArchive ? ".zip" : fs::path(source).extension();
    // The folder "events/Race" becomes "Race_", its checksum and ".zip"; "settings/Lives.json"
    // keeps its own extension. Changed content thus gets a new name.
    const std::string name = fmt::format("{}_{}{}", fs::path(source).stem().string(), md5, extension);
    fs::rename(unfinished, folder / name);
    // Recorded last, so that a row appears only once its file is in place.
    m_server.Db().Run("REPLACE INTO published VALUES (?, ?, ?, ?, ?)", {path, signature, name, md5, fs::file_size(folder / name)});
}

std::optional<std::string> ContentFiles::FindPublished(const std::string& name) const {
    // The length 3 is given because the last character searched for is a zero byte, at which a
    // plain literal would end.
    if (name.starts_with('.') || name.find_first_of(std::string_view("/\\\0", 3)) != std::string::npos) return std::nullopt;
    const std::string file = m_publishedFolder + "/" + name;
    std::error_code ignored;
    return fs::is_regular_file(file, ignored) ? std::optional(file) : std::nullopt;
}

}  // namespace stand_ins
