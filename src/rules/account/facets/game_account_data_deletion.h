#pragma once

#include <string>

namespace account {

class GameAccount;

enum class DataDeletionRequestState { Unknown, NotRequired, RequestMade, Succeeded, Failed };

// What became of the player's wish to have all data deleted, here and at the partner firm. Each change is saved on the device.
class GameAccountDataDeletion {
public:
    explicit GameAccountDataDeletion(GameAccount& account) : m_gameAccount(account) {}

    DataDeletionRequestState GetGmRequestState() const;
    void SetGmRequestState(DataDeletionRequestState state);
    DataDeletionRequestState GetZendryRequestState() const;
    void SetZendryRequestState(DataDeletionRequestState state);
    // The id of the player's request, made when it is first asked for.
    std::string GetDataDeletionGUID();

private:
    GameAccount& m_gameAccount;
};

}  // namespace account
