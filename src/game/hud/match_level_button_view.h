#pragma once

#include "engine/base/ref.h"

namespace account {
class GameAccount;
class IEndOfContentStages;
class MatchGameProgress;
}  // namespace account

namespace foundation {
template <class T>
class AccountService;
}

namespace framework {
class MatchLevelButtonMono;
}

namespace presentation {
class GameLocalisationService;
}

namespace hud {

// Writes the next level on its button, or the stage for those who have won all levels.
class MatchLevelButtonView : public engine::Living {
public:
    MatchLevelButtonView(framework::MatchLevelButtonMono& buttonMono, foundation::AccountService<account::GameAccount>& gameAccountService,
                         const presentation::GameLocalisationService& localisationService, account::IEndOfContentStages& endOfContent);

    // Keeps the button up to date while it is seen: seasons may end and begin meanwhile.
    void Update();

private:
    void OnActiveGameAccountChanged(account::GameAccount& account);
    void OnLevelIndexChanged(int) { Refresh(); }
    void Refresh();

    const engine::Ref<framework::MatchLevelButtonMono> m_buttonMono;
    const presentation::GameLocalisationService& m_localisationService;
    const account::IEndOfContentStages& m_endOfContent;
    engine::Ref<account::MatchGameProgress> m_progress;
};

}  // namespace hud
