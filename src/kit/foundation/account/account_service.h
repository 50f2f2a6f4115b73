#pragma once

#include <memory>

#include "kit/foundation/account/game_account_base.h"
#include "kit/framework/services/service.h"

namespace foundation {

// Owns the active player's account and saves accounts. Whoever keeps something of the account binds anew when another
// one becomes active. A derived service's RequestSave prepares the account, calls CallStartingSaveCallback, writes, and
// calls CallSaveCompletedCallback.
template <class T>
class AccountService : public framework::IService, public IAccountService, public engine::Living {
public:
    engine::Listeners<T&> ActiveGameAccountChanged;
    engine::Listeners<IAccount&> StartingSave;
    engine::Listeners<engine::TimeSpan> SaveCompleted;  // raised with the time that the save took

    // The active account; throws while there is none.
    T& Account() const { return *engine::Maybe(m_activeAccount.get()); }
    // The active account, for whoever keeps it or asks whether there is one; none until the first one is set.
    const std::shared_ptr<T>& ActiveAccount() const { return m_activeAccount; }
    void SetActiveAccount(std::shared_ptr<T> account) {
        m_activeAccount = std::move(account);
        OnActiveAccountChanged();
    }

protected:
    virtual void CallStartingSaveCallback(IAccount& account) { StartingSave(account); }
    virtual void CallSaveCompletedCallback(engine::TimeSpan duration) { SaveCompleted(duration); }
    virtual void OnActiveAccountChanged() {
        if (const std::shared_ptr<T> account = m_activeAccount) ActiveGameAccountChanged.RaiseEach("The account has changed", *account);
    }

private:
    std::shared_ptr<T> m_activeAccount;
};

}  // namespace foundation
