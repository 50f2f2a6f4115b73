#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/menu_note.h"
#include "kit/framework/roots/app_mono.h"
#include "services/analytics/player_consent_service.h"
#include "services/backend/game_manager_service.h"

namespace analytics {

namespace {

// What support needs to find a player, or to remove his data. The token for that is as good as a password: it can be copied, but
// isn't shown.
class GmIdDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override {
        DebugMenuPage::OnPageOpened();
        m_gameManagerService = foundation::ServiceManager::Get<backend::GameManagerService>();
        m_playerConsentService = framework::AppMono::Service<PlayerConsentService>();
        m_idLabel->SetText(m_gameManagerService->Id());
        m_removalTokenLabel->SetText(m_playerConsentService->GetRemovalToken().empty() ? "missing" : "present");
    }

    void Describe(engine::Fields& f) override {
        DebugMenuPage::Describe(f);
        f("IdLabel", m_idLabel)("RemovalTokenLabel", m_removalTokenLabel)("WebConsoleAddress", m_webConsoleAddress);
        f("CopyIdToClipboard", &GmIdDebugPage::CopyIdToClipboard);
        f("CopyRemovalTokenToClipboard", &GmIdDebugPage::CopyRemovalTokenToClipboard)("JumpToGMC", &GmIdDebugPage::JumpToGMC);
    }

private:
    void CopyIdToClipboard() { debug::MenuNote::Copy(GetEngine(), m_gameManagerService->Id()); }
    void CopyRemovalTokenToClipboard() { debug::MenuNote::Copy(GetEngine(), m_playerConsentService->GetRemovalToken()); }
    void JumpToGMC() { GetEngine().GetScreen().OpenPage(m_webConsoleAddress + "/player/gdpr-deletion"); }

    engine::Ref<engine::Label> m_idLabel, m_removalTokenLabel;
    std::string m_webConsoleAddress;  // of the backend
    engine::Maybe<backend::GameManagerService> m_gameManagerService;
    engine::Maybe<PlayerConsentService> m_playerConsentService;
};

const engine::Registered<GmIdDebugPage> s_gmIdDebugPage;

}  // namespace

}  // namespace analytics
