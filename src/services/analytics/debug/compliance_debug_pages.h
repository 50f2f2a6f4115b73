#pragma once

#include "kit/debug/debug_menu_page.h"

// Testers' pages about crash reports and consent.
namespace analytics {

class ConsentManagementService;
enum class ForcedCrashCategory;

class CrashLoggingServiceDebugPage : public debug::DebugMenuPage {
public:
    void ForceCrash(ForcedCrashCategory category);
    void ForceUnhandledException();

    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_providerName;
};

// Shows whether all is there for the player's consent page. The secret, and the address's data, would let anybody have the
// player's data deleted: of those it says only that they are there.
class TosUrlDetails : public debug::DebugMenuPage {
public:
    void OnRefresh();

    void OnPageOpened() override { OnRefresh(); }
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_secret, m_baseTosUrl, m_tosUrl;
};

// Shows testers the consent platform. The page's buttons do nothing while one of the platform's screens is open.
class ConsentManagementPage : public debug::DebugMenuPage {
public:
    void ShowNotice();
    void ShowPreferences();
    void Reset();
    void GetStatus();

    void Describe(engine::Fields& f) override;

private:
    engine::Maybe<ConsentManagementService> IdleService();

    engine::Ref<engine::Label> m_statusText;
};

}  // namespace analytics
