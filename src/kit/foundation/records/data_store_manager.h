#pragma once

#include <memory>
#include <optional>
#include <unordered_map>

#include "engine/base/ref.h"
#include "kit/foundation/records/data_store_loader.h"
#include "kit/foundation/records/data_store_sync_service.h"

namespace engine {
class IDeviceClock;
}

namespace foundation {

// The records that a service works with. Registering reads a record's file, committing writes it; in between it lives in
// memory. Several managers may hold the same record type: each has its own instance, and the last commit counts.
class IDataStoreManager {
public:
    virtual ~IDataStoreManager() = default;

    // The registered instance. Throws when T isn't registered, like Delete and Commit.
    template <class T>
    std::shared_ptr<T> Get() {
        return std::static_pointer_cast<T>(GetRecord(RecordType::Of<T>()));
    }
    // Deletes the record and its files.
    template <class T>
    void Delete() {
        DeleteRecord(RecordType::Of<T>());
    }
    // Reads the record's file. A missing or unreadable one gives a new T. While the device has no room for a newer version in
    // memory, that version is returned, and the file isn't read.
    template <class T>
    std::shared_ptr<T> RegisterDeviceStorage() {
        return std::static_pointer_cast<T>(Register(RecordType::Of<T>(), DatastoreType::Device, nullptr));
    }
    // Writes the record and answers whether the device has taken it; over a StagedFileSystem it is stored there a moment later. When the
    // device is full, the error is logged, the record serves as it is in memory, and the next commit of any record tries again. Writes
    // nothing when the instance isn't the registered one.
    template <class T>
    bool Commit(const T& instance) {
        return CommitInstance(RecordType::Of<T>(), instance);
    }
    template <class T>
    bool Commit() {
        return CommitRecord(RecordType::Of<T>());
    }
    template <class T>
    bool Exists() const {
        return HasRecord(RecordType::Of<T>());
    }

protected:
    virtual std::shared_ptr<DataStoreBase> Register(const RecordType& type, DatastoreType kind,
                                                    engine::Maybe<const engine::IDeviceClock> clock) = 0;
    virtual std::shared_ptr<DataStoreBase> GetRecord(const RecordType& type) = 0;
    virtual void DeleteRecord(const RecordType& type) = 0;
    virtual bool CommitInstance(const RecordType& type, const DataStoreBase& instance) = 0;
    virtual bool CommitRecord(const RecordType& type) = 0;
    virtual bool HasRecord(const RecordType& type) const = 0;
};

class DataStoreManager : public IDataStoreManager, public engine::Living {
public:
    DataStoreManager(IFileSystem& fileSystem, IFileSystem& encryptedFileSystem);
    explicit DataStoreManager(std::unique_ptr<DataStoreLoader> loader);
    DataStoreManager(std::unique_ptr<ChronologicalSyncService> syncService, IFileSystem& fileSystem, IFileSystem& encryptedFileSystem);

    template <class T>
    std::shared_ptr<T> RegisterCacheStorage() {
        return std::static_pointer_cast<T>(Register(RecordType::Of<T>(), DatastoreType::Cache, nullptr));
    }
    // The clock stamps the changes that the record keeps for its synchronisation.
    template <class T>
    std::shared_ptr<T> RegisterPlayerStorage(const engine::IDeviceClock& clock) {
        return std::static_pointer_cast<T>(Register(RecordType::Of<T>(), DatastoreType::Player, clock));
    }

    // Whether the record's file was damaged, and not just missing. True until the record is written.
    template <class T>
    bool IsUnreadable() const {
        return m_loader->IsUnreadable(RecordType::Of<T>());
    }
    // The next save keeps the file as it is now under another name.
    template <class T>
    void MarkUnreadable() {
        m_loader->MarkUnreadable(RecordType::Of<T>());
    }

    // Merges a player record's last synchronised state with the changes made here and elsewhere.
    template <class T>
    void Synchronise(const engine::List<DataStorePatch>& remotePatches) {
        SynchroniseRecord(RecordType::Of<T>(), remotePatches);
    }

private:
    struct Entry {
        DatastoreType kind;
        std::shared_ptr<DataStoreBase> record;
        engine::Maybe<const engine::IDeviceClock> clock;  // stamps the changes of a player record; other records have none
        std::optional<DataStorePatch> patch;              // a player record's changes since the last commit
        bool isUnwritten = false;                         // the last commit failed
    };

    std::shared_ptr<DataStoreBase> Register(const RecordType& type, DatastoreType kind,
                                            engine::Maybe<const engine::IDeviceClock> clock) override;
    std::shared_ptr<DataStoreBase> GetRecord(const RecordType& type) override { return At(type).record; }
    void DeleteRecord(const RecordType& type) override;
    bool CommitInstance(const RecordType& type, const DataStoreBase& instance) override;
    bool CommitRecord(const RecordType& type) override;
    bool HasRecord(const RecordType& type) const override { return m_entries.contains(&type); }
    void SynchroniseRecord(const RecordType& type, const engine::List<DataStorePatch>& remotePatches);

    Entry& At(const RecordType& type);
    bool TryWrite(const RecordType& type, Entry& entry);
    void OnPropertyChanged(DataStoreBase& record, const DataStorePropertyChangedEventArgs& args);

    const std::unique_ptr<DataStoreLoader> m_loader;
    const std::unique_ptr<ChronologicalSyncService> m_syncService;
    std::unordered_map<const RecordType*, Entry> m_entries;
};

}  // namespace foundation
