#include "kit/content/packs/zip_utils.h"

#include <filesystem>
#include <fstream>
#include <zip.h>

#include "engine/base/log.h"
#include "kit/content/packs/content_utils.h"

namespace content {

namespace fs = std::filesystem;
using engine::Error;

namespace {

// A small archive can hold enough to fill the device, and then the player's own files couldn't be saved.
constexpr zip_uint64_t k_mostUnpackedBytes = 1 << 30;

struct CloseZip {
    void operator()(zip_t* zip) const { zip_discard(zip); }
    void operator()(zip_file_t* file) const { zip_fclose(file); }
};
using Zip = std::unique_ptr<zip_t, CloseZip>;
using ZipEntry = std::unique_ptr<zip_file_t, CloseZip>;

Zip Open(const std::string& path) {
    int code = 0;
    Zip zip(zip_open(path.c_str(), ZIP_RDONLY, &code));
    if (zip) return zip;
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    const std::string reason = zip_error_strerror(&error);
    zip_error_fini(&error);
    throw Error(reason);
}

zip_uint64_t StatedSize(zip_t* zip, zip_uint64_t index) {
    zip_stat_t entry;
    if (zip_stat_index(zip, index, 0, &entry) != 0) throw Error(zip_strerror(zip));
    return entry.size;
}

void CheckStatedSizes(zip_t* zip) {
    zip_uint64_t room = k_mostUnpackedBytes;
    for (zip_int64_t i = 0; i < zip_get_num_entries(zip, 0); ++i) {
        const zip_uint64_t size = StatedSize(zip, static_cast<zip_uint64_t>(i));
        if (size > room) throw Error("the archive is too large to be unpacked");
        room -= size;
    }
}

void WriteEntry(zip_t* zip, zip_uint64_t index, const fs::path& target) {
    const ZipEntry entry(zip_fopen_index(zip, index, 0));
    if (!entry) throw Error(zip_strerror(zip));
    std::ofstream file;
    file.exceptions(std::ios::badbit | std::ios::failbit);
    file.open(target, std::ios::binary);
    char buffer[64 * 1024];
    zip_int64_t count;
    auto room = static_cast<zip_int64_t>(StatedSize(zip, index));
    while ((count = zip_fread(entry.get(), buffer, sizeof buffer)) > 0) {
        if ((room -= count) < 0) throw Error("an entry is larger than it says");
        file.write(buffer, count);
    }
    if (count < 0) throw Error(zip_error_strerror(zip_file_get_error(entry.get())));
    file.close();
}

template <class Test>
void UnpackInto(zip_t* zip, const fs::path& folder, Test isWanted) {
    CheckStatedSizes(zip);
    const zip_int64_t count = zip_get_num_entries(zip, 0);
    for (zip_int64_t i = 0; i < count; ++i) {
        const auto index = static_cast<zip_uint64_t>(i);
        const std::string name = ContentUtils::ConvertToVirtualFolderSeparators(zip_get_name(zip, index, 0));
        if (!isWanted(name) || name.ends_with('/')) continue;
        const fs::path target = folder / name;
        fs::create_directories(target.parent_path());
        WriteEntry(zip, index, target);
    }
}

}  // namespace

void ZipUtils::Unpack(const std::string& zipPath, const std::string& folderPath) {
    const fs::path unfinished = folderPath + ".unfinished";
    fs::remove_all(unfinished);
    try {
        const Zip zip = Open(zipPath);
        fs::create_directories(unfinished);
        UnpackInto(zip.get(), unfinished, [](const std::string& name) {
            if (!ContentUtils::StaysInFolder(name)) throw Error("the entry " + name + " leaves the folder");
            return true;
        });
        fs::remove_all(folderPath);
        fs::rename(unfinished, folderPath);
    } catch (...) {
        std::error_code ignored;
        fs::remove_all(unfinished, ignored);
        throw;
    }
}

std::vector<std::string> ZipUtils::UnpackWhatStaysInside(const std::string& zipPath, const std::string& folderPath,
                                                         const std::string& reservedName) {
    std::vector<std::string> passedOver;
    UnpackInto(Open(zipPath).get(), folderPath, [&](const std::string& name) {
        const bool isWanted = ContentUtils::StaysInFolder(name) && fs::path(name).lexically_normal() != reservedName;
        if (!isWanted) passedOver.push_back(name);
        return isWanted;
    });
    return passedOver;
}

}  // namespace content
