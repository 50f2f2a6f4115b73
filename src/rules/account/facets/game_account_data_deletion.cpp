#include "rules/account/facets/game_account_data_deletion.h"

#include "kit/foundation/codecs/guid.h"
#include "rules/account/game_account.h"

namespace account {

namespace {

constexpr const char* k_GmRequestGameAccountKey = "GmDataDeletionRequest";
constexpr const char* k_ZendryRequestGameAccountKey = "ZendryDataDeletionRequest";
constexpr const char* k_GuidGameAccountKey = "DataDeletionGUID";

}  // namespace

DataDeletionRequestState GameAccountDataDeletion::GetGmRequestState() const {
    return static_cast<DataDeletionRequestState>(m_gameAccount.Ints().GetValueOrDefault(k_GmRequestGameAccountKey));
}

void GameAccountDataDeletion::SetGmRequestState(DataDeletionRequestState state) {
    m_gameAccount.Ints().Set(k_GmRequestGameAccountKey, static_cast<int>(state));
    m_gameAccount.SaveOnDevice();
}

DataDeletionRequestState GameAccountDataDeletion::GetZendryRequestState() const {
    return static_cast<DataDeletionRequestState>(m_gameAccount.Ints().GetValueOrDefault(k_ZendryRequestGameAccountKey));
}

void GameAccountDataDeletion::SetZendryRequestState(DataDeletionRequestState state) {
    m_gameAccount.Ints().Set(k_ZendryRequestGameAccountKey, static_cast<int>(state));
    m_gameAccount.SaveOnDevice();
}

std::string GameAccountDataDeletion::GetDataDeletionGUID() {
    std::string guid = m_gameAccount.Strings().GetValueOrDefault(k_GuidGameAccountKey);
    if (guid.empty()) {
        guid = foundation::NewGuid();
        m_gameAccount.Strings().Set(k_GuidGameAccountKey, guid);
        m_gameAccount.SaveOnDevice();
    }
    return guid;
}

}  // namespace account
