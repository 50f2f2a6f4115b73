#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/ui/toggle.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/debug_value_items.h"
#include "kit/foundation/json.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/account/facets/game_account_board.h"
#include "rules/account/facets/match_progress.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/board/board_info_service.h"
#include "services/events/saved/saved_records.h"

namespace debug {

namespace {

// Base of the page's rows that change how far the player has come, and then refresh the page.
template <class T>
class ProgressModifier : public IDebugQuantityProviderModifier<int> {
public:
    ProgressModifier(T& target, std::function<void()> refreshAction) : m_target(target), m_refreshAction(std::move(refreshAction)) {}

    void ModifyQuantity(int delta) final {
        SetQuantity(engine::SaturatedSum(this->GetQuantity(), delta));
        if (m_refreshAction) m_refreshAction();
    }

protected:
    virtual void SetQuantity(int quantity) = 0;

    const engine::Ref<T> m_target;

private:
    const std::function<void()> m_refreshAction;
};

class WinStreakDebugProviderModifier : public ProgressModifier<account::WinStreakService> {
public:
    using ProgressModifier::ProgressModifier;
    int GetQuantity() override { return m_target->GetTier(); }

private:
    void SetQuantity(int tier) override { m_target->SetTier(tier); }
};

class LevelIndexDebugProviderModifier : public ProgressModifier<account::MatchGameProgress> {
public:
    using ProgressModifier::ProgressModifier;
    int GetQuantity() override { return m_target->GetLevelIndex(); }

private:
    void SetQuantity(int level) override { m_target->SetLevelIndex(level); }
};

// Shows and changes the board's number, counted from 1. Only boards with data can be chosen: without, the game couldn't go on.
class BoardIndexDebugProviderModifier : public ProgressModifier<account::GameAccountBoard> {
public:
    using ProgressModifier::ProgressModifier;
    int GetQuantity() override { return engine::SaturatedSum(m_target->GetBoardIndex(), 1); }

private:
    void SetQuantity(int board) override {
        const auto boards = framework::AppMono::Service<board::BoardInfoService>();
        const int last = board::BoardInfoService::ShouldLoopBoards ? std::numeric_limits<int>::max() : std::max(boards->BoardCount(), 1);
        m_target->SetBoardIndex(std::clamp(board, 1, last) - 1);
    }
};

class EndOfContentBarrierDebugProviderModifier : public ProgressModifier<account::EndOfContentService> {
public:
    using ProgressModifier::ProgressModifier;
    int GetQuantity() override { return m_target->EndOfContentBarrierLevel(); }

private:
    void SetQuantity(int level) override { m_target->SetLevelBarrierDebugOverride(std::max(level, 1)); }
};

// How far the player has come, to be changed, and all that the account holds. Nothing is saved here: the game's next save takes it
// along.
class AccountDebugPage : public DebugMenuPage {
public:
    void OnPageOpened() override {
        DebugMenuPage::OnPageOpened();
        const framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
        m_accounts = app.GetService<account::GameAccountService>();
        m_endOfContentService = app.GetService<account::EndOfContentService>();
        account::GameAccount& account = m_accounts->Account();
        const auto refresh = [this] { RefreshAccount(); };
        m_winStreakDebugger->Init("Win Streak",
                                  std::make_unique<WinStreakDebugProviderModifier>(*app.GetService<account::WinStreakService>(), refresh));
        m_levelIndexDebugger->Init("Level Index", std::make_unique<LevelIndexDebugProviderModifier>(account.MatchGameProgress(), refresh));
        m_boardIndexDebugger->Init("Board Index", std::make_unique<BoardIndexDebugProviderModifier>(account.Board(), refresh));
        m_levelBarrierDebugger->Init("EoC Level Barrier Index",
                                     std::make_unique<EndOfContentBarrierDebugProviderModifier>(*m_endOfContentService, refresh));
        m_persistentOverrideToggle->SetOnSilently(m_endOfContentService->GetPersistentLevelBarrierState());
        RefreshAccount();
    }

    void Describe(engine::Fields& f) override {
        DebugMenuPage::Describe(f);
        f("WinStreakTierDebugger", m_winStreakDebugger)("LevelIndexDebugger", m_levelIndexDebugger);
        f("BoardIndexDebugger", m_boardIndexDebugger)("LevelBarrierDebugger", m_levelBarrierDebugger);
        f("PersistentOverrideToggle", m_persistentOverrideToggle)("AccountLabel", m_accountLabel);
        f("OnSkipToEndOfContentBarrierPressed", &AccountDebugPage::OnSkipToEndOfContentBarrierPressed);
    }

protected:
    void OnCreated() override { m_persistentOverrideToggle->Changed().Add(this, &AccountDebugPage::OnToggleUpdate); }

private:
    void OnSkipToEndOfContentBarrierPressed() {
        m_accounts->Account().MatchGameProgress().SetLevelIndex(m_endOfContentService->EndOfContentBarrierLevel());
        m_levelIndexDebugger->RefreshAmountLabel();
        RefreshAccount();
    }

    void OnToggleUpdate(bool isOn) {
        m_endOfContentService->TogglePersistentLevelBarrierDebug(isOn);
        RefreshAccount();
    }

    void RefreshAccount() { m_accountLabel->SetText(foundation::Json::Serialize(*m_accounts->Account().PrepareForSave(), true)); }

    engine::Ref<GenericIntDebugItem> m_winStreakDebugger, m_levelIndexDebugger, m_boardIndexDebugger, m_levelBarrierDebugger;
    engine::Ref<engine::Toggle> m_persistentOverrideToggle;
    engine::Ref<engine::Label> m_accountLabel;
    engine::Maybe<account::GameAccountService> m_accounts;
    engine::Maybe<account::EndOfContentService> m_endOfContentService;
};

const engine::Registered<AccountDebugPage> s_accountDebugPage;

}  // namespace

}  // namespace debug
