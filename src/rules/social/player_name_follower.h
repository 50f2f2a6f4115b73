#pragma once

#include <functional>

#include "rules/account/game_account.h"
#include "rules/account/game_account_provider.h"

namespace social {

// Calls at once, and whenever the name that the player shows may have changed: it was edited, or the account is another one.
class PlayerNameFollower : public engine::Living {
public:
    PlayerNameFollower(account::GameAccountProvider& accounts, std::function<void()> onChanged) : m_onChanged(std::move(onChanged)) {
        accounts.ActiveGameAccountChanged.Add(this, &PlayerNameFollower::Follow);
        if (const auto account = accounts.ActiveAccount()) Follow(*account);
    }

private:
    void Follow(account::GameAccount& account) {
        if (m_profile) m_profile->ProfileChangedEvent.Remove(this, &PlayerNameFollower::OnProfileChanged);
        m_profile = account.PlayerProfile();
        m_profile->ProfileChangedEvent.Add(this, &PlayerNameFollower::OnProfileChanged);
        m_onChanged();
    }

    void OnProfileChanged(account::ProfileDataTypeEnum changed) {
        if (changed == account::ProfileDataTypeEnum::Name) m_onChanged();
    }

    const std::function<void()> m_onChanged;
    engine::Ref<account::GameAccountPlayerProfile> m_profile;
};

}  // namespace social
