/*
 * Holds one instance per registered record type and moves it between memory and the loader's
 * files. Property changes of player records gather in the entry's patch until a commit writes
 * them; cache and device records are written whole. A failed write marks the entry as unwritten,
 * and Register and each successful CommitRecord try it again. When Register or SynchroniseRecord
 * puts a new instance in place of the old one, the old one is no longer listened to, and
 * committing it is refused.
 */
#include "kit/foundation/records/data_store_manager.h"

#include "engine/app/device_clock.h"
#include "engine/data/members.h"
#include "kit/foundation/debug.h"

namespace foundation {

namespace {

const auto s_managerDebug = DebugManager::GetDebug<DataStoreManager>();

}  // namespace

DataStoreManager::DataStoreManager(IFileSystem& fileSystem, IFileSystem& encryptedFileSystem)
    : DataStoreManager(std::make_unique<DataStoreLoader>(fileSystem, encryptedFileSystem)) {}

DataStoreManager::DataStoreManager(std::unique_ptr<DataStoreLoader> loader)
    : m_loader(std::move(loader)), m_syncService(std::make_unique<ChronologicalSyncService>()) {}

DataStoreManager::DataStoreManager(std::unique_ptr<ChronologicalSyncService> syncService, IFileSystem& fileSystem,
                                   IFileSystem& encryptedFileSystem)
    : m_loader(std::make_unique<DataStoreLoader>(fileSystem, encryptedFileSystem)), m_syncService(std::move(syncService)) {}

std::shared_ptr<DataStoreBase> DataStoreManager::Register(const RecordType& type, DatastoreType kind,
                                                          engine::Maybe<const engine::IDeviceClock> clock) {
    const auto earlier = m_entries.find(&type);
    // After a failed commit, memory is newer than the file. The write is tried once more, and the
    // file is read only if that works; otherwise the old values would come back.
    const bool isFileOlder = earlier != m_entries.end() && earlier->second.isUnwritten && !TryWrite(type, earlier->second);
    if (isFileOlder) return earlier->second.record;

    const auto record = m_loader->LoadStorage(type, kind);
    if (earlier != m_entries.end()) {
        earlier->second.record->PropertyChanged.Remove(this, &DataStoreManager::OnPropertyChanged);
    }
    record->PropertyChanged.Add(this, &DataStoreManager::OnPropertyChanged);
    m_entries.insert_or_assign(&type, Entry{kind, record, clock, {}});
    return record;
}

DataStoreManager::Entry& DataStoreManager::At(const RecordType& type) {
    const auto found = m_entries.find(&type);
    if (found == m_entries.end()) throw engine::Error("The record type " + type.name + " is not registered");
    return found->second;
}

bool DataStoreManager::CommitInstance(const RecordType& type, const DataStoreBase& instance) {
    if (HasRecord(type) && At(type).record.get() == &instance) return CommitRecord(type);
    s_managerDebug.Fatal("Provided instance is not the active storage for " + type.name + ", won't save");
    return false;
}

bool DataStoreManager::CommitRecord(const RecordType& type) {
    const bool isWritten = TryWrite(type, At(type));
    // A write that worked may mean that there is room again, so records that failed earlier get
    // another try. The result speaks only for the record that was asked for.
    for (auto& [other, entry] : m_entries) {
        if (isWritten && entry.isUnwritten) TryWrite(*other, entry);
    }
    return isWritten;
}

bool DataStoreManager::TryWrite(const RecordType& type, Entry& entry) {
    const bool isWritten = engine::Guarded(type.name, [&] {
        if (entry.kind != DatastoreType::Player) {
            m_loader->SaveStorage(type, *entry.record);
        } else if (entry.patch) {
            m_loader->SaveStoragePlayer(type, *entry.record, *entry.patch);
            // Reached only when the save didn't throw. Otherwise the patch stays, later changes
            // join it, and the next try writes them together.
            entry.patch.reset();
        }
    });
    entry.isUnwritten = !isWritten;
    return isWritten;
}

void DataStoreManager::DeleteRecord(const RecordType& type) {
    Entry& entry = At(type);
    // The files go first: if that throws, the record is still registered and can be deleted again.
    m_loader->DeleteStorage(type);
    entry.record->PropertyChanged.Remove(this, &DataStoreManager::OnPropertyChanged);
    m_entries.erase(&type);
}

void DataStoreManager::OnPropertyChanged(DataStoreBase& record, const DataStorePropertyChangedEventArgs& args) {
    const auto changed =
        std::find_if(m_entries.begin(), m_entries.end(), [&](const auto& entry) { return entry.second.record.get() == &record; });
    if (changed == m_entries.end() || changed->second.kind != DatastoreType::Player) return;
    const auto member = engine::FindMember(record, args.PropertyName);
    if (!member) throw engine::Error("The record " + changed->first->name + " doesn't describe its property " + args.PropertyName);
    std::optional<DataStorePatch>& patch = changed->second.patch;
    // The first change since the last commit sets the time: changes at 10:00 and 10:05 share one
    // patch stamped 10:00.
    if (!patch) patch.emplace(changed->second.clock->UtcNow());
    patch->Set(args.PropertyName, member->type->Write(member->address, member->style));
}

void DataStoreManager::SynchroniseRecord(const RecordType& type, const engine::List<DataStorePatch>& remotePatches) {
    if (!HasRecord(type)) s_managerDebug.Fatal("Type " + type.name + " not registered but synchronised.");
    Entry& entry = At(type);
    // Starts from the synchronised state, so that all changes can be replayed by time. With a
    // local 5 set at 10:05 and a remote 3 set at 10:00 the result is 5; the remote patch put on
    // the current record would give 3. Local patches come from the file, so changes have to be
    // committed first.
    const auto merged = m_loader->LoadLastSynchronised(type);
    m_syncService->Synchronise(*merged, m_loader->LoadPatches(type), remotePatches);
    m_loader->SaveStoragePlayerSynchronised(type, *merged);

    entry.record->PropertyChanged.Remove(this, &DataStoreManager::OnPropertyChanged);
    merged->PropertyChanged.Add(this, &DataStoreManager::OnPropertyChanged);
    entry.record = merged;
    entry.patch.reset();
}

}  // namespace foundation
