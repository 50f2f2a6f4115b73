#include <cmath>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/ui/text_field.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/foundation/texts/culture_info.h"
#include "kit/framework/roots/app_mono.h"
#include "match3/core/basics/parse_number.h"
#include "rules/account/facets/purchase_history.h"
#include "rules/account/game_account_service.h"

namespace debug {

namespace {

// What the player has bought for money. Purchases that are added here count wherever the game looks at those.
class PurchasesDebugPage : public DebugMenuPage {
public:
    void OnPageOpened() override {
        DebugMenuPage::OnPageOpened();
        UpdatePurchaseHistoryText();
    }

    void Describe(engine::Fields& f) override {
        DebugMenuPage::Describe(f);
        f("PurchaseHistory", m_purchaseHistory)("TestPurchaseHistoryAmountField", m_testPurchaseHistoryAmountField);
        f("OnAddTestPurchaseHistoryButtonClicked", &PurchasesDebugPage::OnAddTestPurchaseHistoryButtonClicked);
    }

private:
    static account::PurchaseHistory& History() {
        return framework::AppMono::Service<account::GameAccountService>()->Account().PurchaseHistory();
    }

    void UpdatePurchaseHistoryText() { m_purchaseHistory->SetText(History().ToString()); }

    void OnAddTestPurchaseHistoryButtonClicked() {
        const auto amount = match3::ParseNumber<double>(engine::Trim(m_testPurchaseHistoryAmountField->Text()));
        if (!amount || !std::isfinite(*amount)) return;
        const std::string id = "test_purchase_" + foundation::CultureInfo::InvariantCulture()->FormatNumber(*amount);
        History().AddTestEntry(id, id, *amount);
        UpdatePurchaseHistoryText();
    }

    engine::Ref<engine::Label> m_purchaseHistory;
    engine::Ref<engine::TextField> m_testPurchaseHistoryAmountField;
};

const engine::Registered<PurchasesDebugPage> s_purchasesDebugPage;

}  // namespace

}  // namespace debug
