/*
 * Keeps the player state on the device as JSON text inside one data store, together with its time
 * and the flag for what the backend still lacks. LoadLocal registers the store each time, while
 * SaveLocal and Reset do so only when m_dataStore is null. Whether the stored text is damaged is
 * remembered by the data store manager, so LoadLocal both sets that mark and asks for it.
 * SaveRemote sends nothing.
 */
#include "services/backend/player_state_service.h"

#include "engine/data/members.h"
#include "kit/foundation/debug.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/foundation/records/lenient_reader.h"
#include "kit/framework/time/time_provider.h"

namespace backend {

namespace {

const auto s_debug = foundation::DebugManager::GetDebug<GMPlayerStateService>();

struct PlayerStateData {
    bool SavedWhileOffline = false;  // the backend doesn't have it yet
    std::string Data;                // the document's JSON
    std::string Etag;                // of the backend's version that it follows
    std::uint64_t UpdatedAt = 0;     // Unix time; 0 when nothing was saved

    void Describe(engine::Fields& f) { f("SavedWhileOffline", SavedWhileOffline)("Data", Data)("Etag", Etag)("UpdatedAt", UpdatedAt); }
};

}  // namespace

class PlayerStateDataStore : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.GameManager.PlayerState.PlayerStateDataStore";

    PlayerStateData PlayerState;

    void Describe(engine::Fields& f) override { f("PlayerState", PlayerState); }
};

LocalStateResult GMPlayerStateService::LoadLocal(PlayerState& state) {
    m_dataStore = m_dataStoreManager.RegisterDeviceStorage<PlayerStateDataStore>();
    const std::string& text = m_dataStore->PlayerState.Data;
    // Empty text alone doesn't tell a new player from a damaged store; the manager's mark decides
    // between the two.
    if (text.empty()) {
        return m_dataStoreManager.IsUnreadable<PlayerStateDataStore>() ? LocalStateResult::Unreadable : LocalStateResult::Missing;
    }
    foundation::LenientReader reader;
    try {
        engine::ReadMembers(state, engine::ParseJson(text), reader);
    } catch (const engine::Error& error) {
        s_debug.Error("The saved game can't be read: " + std::string(error.what()));
        m_dataStoreManager.MarkUnreadable<PlayerStateDataStore>();
        return LocalStateResult::Unreadable;
    }
    // The reader collects what doesn't fit instead of throwing, so the state is still handed out,
    // but the mark is set.
    if (!reader.problems.empty()) {
        s_debug.Error("The saved game doesn't fit in full: " + reader.problems);
        m_dataStoreManager.MarkUnreadable<PlayerStateDataStore>();
    }
    // Asks the manager and not the reader, so a mark set before this call also gives LoadedInPart,
    // even when the text now reads without problems.
    return m_dataStoreManager.IsUnreadable<PlayerStateDataStore>() ? LocalStateResult::LoadedInPart : LocalStateResult::Loaded;
}

void GMPlayerStateService::SaveLocal(const PlayerState& state) {
    if (!m_dataStore) m_dataStore = m_dataStoreManager.RegisterDeviceStorage<PlayerStateDataStore>();
    PlayerStateData& saved = m_dataStore->PlayerState;
    // Set at every save, because no remote save clears it here. Etag is left alone, so the state
    // still follows the same backend version.
    saved.SavedWhileOffline = true;
    saved.Data = engine::WriteJson(engine::WriteMembers(state));
    saved.UpdatedAt = static_cast<std::uint64_t>(m_timeService.UtcNow().ToUnixSeconds());
    m_dataStoreManager.Commit(*m_dataStore);
}

engine::Task<PutPlayerStateResult> GMPlayerStateService::SaveRemote(std::shared_ptr<const PlayerState>) {
    co_return PutPlayerStateResult::Failure;
}

void GMPlayerStateService::Reset() {
    if (!m_dataStore) m_dataStore = m_dataStoreManager.RegisterDeviceStorage<PlayerStateDataStore>();
    m_dataStoreManager.Delete<PlayerStateDataStore>();
    // Without this the next SaveLocal would write into the deleted store's object instead of
    // registering a new one.
    m_dataStore = nullptr;
}

}  // namespace backend
