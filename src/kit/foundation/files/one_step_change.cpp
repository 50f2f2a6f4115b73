#include "kit/foundation/files/one_step_change.h"

#include "engine/data/value.h"
#include "kit/foundation/codecs/base64.h"
#include "kit/foundation/files/file_system.h"

namespace foundation {

namespace {

using engine::Value;

// The backup: all files as they were, by folder and path. It exists only while a change is under way.
constexpr const char* k_backup = "BeforeChange.json";
// a placeholder as large as the backup, which shows that the device has room; deleted before the change begins
constexpr const char* k_room = "RoomForChange.json";

std::vector<std::string> FilesIn(const IFileSystem& files, const std::string& folder) {
    if (!files.DirectoryExists(folder)) return {};
    std::vector<std::string> paths = files.GetAllFilesRecursively(files.GetPath(folder));
    for (std::string& path : paths) path = files.ConvertToRelativePath(path);
    return paths;
}

Value Read(const IFileSystem& files, const std::vector<std::string>& folders) {
    Value::Object backup;
    for (const std::string& folder : folders) {
        Value::Object contents;
        for (const std::string& path : FilesIn(files, folder)) contents.push_back({path, ToBase64(files.LoadFile(path))});
        backup.push_back({folder, std::move(contents)});
    }
    return backup;
}

void Restore(IFileSystem& files, const Value& backup) {
    for (const auto& [folder, contents] : backup.AsObject()) {
        for (const std::string& path : FilesIn(files, folder)) {
            if (!contents.Find(path)) files.DeleteFile(path);
        }
        for (const auto& [path, bytes] : contents.AsObject()) files.SaveFile(path, FromBase64(bytes.AsText()).value());
    }
}

}  // namespace

bool TryChangeInOneStep(IFileSystem& files, const std::vector<std::string>& folders, const std::function<void()>& change) {
    const std::string backup = engine::WriteJson(Read(files, folders));
    const bool hasRoom = engine::Guarded(k_backup, [&] {
        files.SaveFile(k_room, backup);
        files.SaveFile(k_backup, backup);
        files.DeleteFile(k_room);
    });
    if (!hasRoom) {
        for (const char* file : {k_room, k_backup}) engine::Guarded(file, [&] { files.DeleteFile(file); });
        return false;
    }
    try {
        change();
    } catch (...) {
        UndoUnfinishedChange(files);
        throw;
    }
    files.DeleteFile(k_backup);
    return true;
}

void UndoUnfinishedChange(IFileSystem& files) {
    if (!files.FileExists(k_backup)) return;
    Value backup;
    try {
        backup = engine::ParseJson(files.LoadFile(k_backup));
    } catch (const engine::SyntaxError&) {
        return files.DeleteFile(k_backup);  // the backup is incomplete: the game ended before the change began
    }
    // When the files can't be restored now, the backup stays, and the next start tries again.
    if (engine::Guarded(k_backup, [&] { Restore(files, backup); })) files.DeleteFile(k_backup);
}

}  // namespace foundation
