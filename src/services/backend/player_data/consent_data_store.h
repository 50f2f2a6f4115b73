#pragma once

#include <memory>

#include "engine/base/listeners.h"
#include "services/backend/player_data/consent_models.h"

namespace foundation {
class IDataStoreManager;
}

namespace backend {

// The player's answers on this device. Every change is written at once; a category that isn't there is never changed.
class ConsentDataStore {
public:
    explicit ConsentDataStore(foundation::IDataStoreManager& dataStoreManager);

    // Compares the device's answers with the backend's. The first time the store begins with the backend's, and there is nothing to merge.
    ConsentMergeOperation Initialise(const std::vector<ConsentListItem>& remote, bool isOffline);
    engine::Listeners<> OnMerged, OnChanged;

    ConsentTypeDataStoreResponse Load(std::string_view category) const;
    // Whether the backend has all that the player has answered for this category; false for an unknown category.
    bool IsSent(std::string_view category) const;
    // Keeps the player's answer for one category. The time is noted for all categories; whether the backend still lacks the other
    // categories' answers stays as it is.
    void Save(std::string_view category, ConsentType type, std::uint64_t time, bool isOwed);
    // Notes that the backend has this answer now. One that the player has changed since stays owed.
    void MarkSent(std::string_view category, ConsentType type);
    void SaveVersion(std::string_view category, std::string version);
    void MergeRemoteToLocal(const ConsentMergeOperation& operation, bool isOffline, std::string_view category);
    void Delete();

private:
    class Record;

    template <class Call>
    void Change(std::string_view category, Call change);
    void Commit();

    foundation::IDataStoreManager& m_dataStoreManager;
    std::shared_ptr<Record> m_record;
};

}  // namespace backend
