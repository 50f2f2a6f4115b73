#include "services/backend/player_data/consent_data_store.h"

#include <algorithm>

#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"

namespace backend {

namespace {

std::optional<ConsentType> AnswerOf(const ConsentListItem& item) {
    if (item.consentGiven == "true") return ConsentType::Given;
    if (item.consentGiven == "false") return ConsentType::Denied;
    return std::nullopt;
}

ConsentsByCategory FirstConsents(const std::vector<ConsentListItem>& remote) {
    ConsentsByCategory consents;
    for (const char* category : ConsentCategory::ALL) {
        ConsentTypeData& entry = consents[category];
        const auto item = FindConsent(remote, category);
        if (!item) continue;
        if (!item->timestamp.empty()) entry.ConsentType = AnswerOf(*item).value_or(ConsentType::Denied);
        entry.ConsentVersion = item->consentVersion;
    }
    return consents;
}

// Walks the backend's list. Each side has one time for all its answers. Once the backend has overridden an answer, the times
// decide nothing about the categories after it.
class ConsentComparison {
public:
    ConsentComparison(const ConsentsByCategory& local, const std::vector<ConsentListItem>& remote) : m_operation(local) {
        m_operation.remote = remote;
        for (const ConsentListItem& item : remote) {
            m_remoteTime = std::max(m_remoteTime, FindConsent(remote, item.service)->Time());
            if (const ConsentTypeData* entry = local.Find(item.service)) m_localTime = std::max(m_localTime, entry->ConsentTimestamp);
        }
        for (const ConsentListItem& item : remote) {
            if (ConsentValue* value = m_operation.consents.Find(item.service)) Compare(item, *value);
        }
    }

    const ConsentMergeOperation& Operation() const { return m_operation; }

private:
    void Compare(const ConsentListItem& item, ConsentValue& value) {
        m_operation.localTime.TryAdd(item.service, m_localTime);
        m_operation.remoteTime.TryAdd(item.service, m_remoteTime);
        const ConsentTypeData& entry = value.Data;
        const std::optional<ConsentType> answer = AnswerOf(item);
        const bool isAnswered = entry.ConsentType == ConsentType::Given || entry.ConsentType == ConsentType::Denied;
        const bool hasNewVersion = entry.ConsentVersion != ConsentTypeData::k_unsetVersion && !item.consentVersion.empty() &&
                                   item.consentVersion != entry.ConsentVersion;

        if (hasNewVersion && entry.ConsentType == ConsentType::Given && answer == ConsentType::Denied) {
            Override(item, value, ConsentType::Expired);
        } else if (entry.IsOwed() && item.Time() <= entry.ConsentTimestamp) {
            Decide(item, value, MergeType::RemoteOutdated, true);
        } else if (!m_isOverridden && m_remoteTime != m_localTime) {
            Decide(item, value, MergeType::LocalOutdated, m_remoteTime > m_localTime);
        } else if (!m_isOverridden && isAnswered && answer && answer != entry.ConsentType) {
            Override(item, value, *answer);
        } else if (m_remoteTime == 0 && m_localTime == 0 && value.Type == MergeType::None) {
            Decide(item, value, MergeType::LocalOutdated, false);
        }
    }

    void Override(const ConsentListItem& item, ConsentValue& value, ConsentType type) {
        value.Data.ConsentType = type;
        value.Data.ConsentTimestamp = m_remoteTime;
        Decide(item, value, MergeType::LocalOutdated, true);
        m_isOverridden = true;
    }

    static void Decide(const ConsentListItem& item, ConsentValue& value, MergeType type, bool askPlayer) {
        value.Data.ConsentVersion = item.consentVersion;
        value.Type = type;
        value.AskPlayer |= askPlayer;
    }

    ConsentMergeOperation m_operation;
    std::uint64_t m_localTime = 0;
    std::uint64_t m_remoteTime = 0;
    bool m_isOverridden = false;
};

}  // namespace

class ConsentDataStore::Record : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.GameManager.PlayerConsent.ConsentDataStore";

    ConsentsByCategory PlayerConsents;

    void Describe(engine::Fields& f) override { f("PlayerConsents", PlayerConsents); }
};

ConsentDataStore::ConsentDataStore(foundation::IDataStoreManager& dataStoreManager)
    : m_dataStoreManager(dataStoreManager), m_record(dataStoreManager.RegisterDeviceStorage<Record>()) {}

ConsentMergeOperation ConsentDataStore::Initialise(const std::vector<ConsentListItem>& remote, bool isOffline) {
    if (m_record->PlayerConsents.empty()) {
        const ConsentMergeOperation operation(FirstConsents(remote));
        m_record->PlayerConsents = operation.GetData(isOffline);
        Commit();
        return operation;
    }
    const ConsentComparison comparison(m_record->PlayerConsents, remote);
    OnMerged();
    return comparison.Operation();
}

ConsentTypeDataStoreResponse ConsentDataStore::Load(std::string_view category) const {
    const ConsentTypeData* entry = m_record->PlayerConsents.Find(category);
    if (!entry) return {.Error = true};
    return {entry->ConsentType, entry->ConsentVersion};
}

bool ConsentDataStore::IsSent(std::string_view category) const {
    const ConsentTypeData* entry = m_record->PlayerConsents.Find(category);
    return entry && !entry->SavedOffline;
}

template <class Call>
void ConsentDataStore::Change(std::string_view category, Call change) {
    ConsentTypeData* entry = m_record->PlayerConsents.Find(category);
    if (!entry) return;
    const ConsentsByCategory before = m_record->PlayerConsents;
    change(*entry);
    if (before != m_record->PlayerConsents) Commit();
}

void ConsentDataStore::Commit() {
    m_dataStoreManager.Commit(*m_record);
    OnChanged();
}

void ConsentDataStore::Save(std::string_view category, ConsentType type, std::uint64_t time, bool isOwed) {
    Change(category, [&](ConsentTypeData& entry) {
        entry.ConsentType = type;
        entry.SavedOffline = isOwed;
        for (auto& [name, each] : m_record->PlayerConsents) each.ConsentTimestamp = time;
    });
}

void ConsentDataStore::MarkSent(std::string_view category, ConsentType type) {
    Change(category, [&](ConsentTypeData& entry) { entry.SavedOffline &= entry.ConsentType != type; });
}

void ConsentDataStore::SaveVersion(std::string_view category, std::string version) {
    Change(category, [&](ConsentTypeData& entry) { entry.ConsentVersion = std::move(version); });
}

void ConsentDataStore::MergeRemoteToLocal(const ConsentMergeOperation& operation, bool isOffline, std::string_view category) {
    Change(category, [&](ConsentTypeData& entry) {
        entry.ConsentTimestamp = operation.GetLargestRemoteTimestamp();
        entry.SavedOffline = isOffline;
        if (const auto item = FindConsent(operation.remote, category)) entry.ConsentType = AnswerOf(*item).value_or(entry.ConsentType);
    });
}

void ConsentDataStore::Delete() {
    m_dataStoreManager.Delete<Record>();
    m_record = m_dataStoreManager.RegisterDeviceStorage<Record>();
}

}  // namespace backend
