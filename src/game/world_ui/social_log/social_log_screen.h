#pragma once

#include <map>

#include "game/hud/tab_page.h"
#include "kit/content/tree/cask.h"
#include "rules/social/brisa_profile.h"
#include "rules/social/trades/game_shared_state_service.h"

namespace engine {
class Image;
class Label;
class Sprite;
class Template;
}  // namespace engine

namespace foundation {
class LocalisedTextLabel;
}

namespace world_ui {

// One row of the log. Each part may be missing from the template.
class SocialLogEntryMono : public engine::Component {
public:
    using SpritePtr = std::shared_ptr<engine::Sprite>;

    void SetNameLabel(const std::string& text) { Show(m_nameLabel, text); }
    void SetTimeLabel(const std::string& text) { Show(m_timeLabel, text); }
    void SetAvatarImage(SpritePtr sprite) { Show(m_avatarImage, std::move(sprite)); }
    void SetGiveAmountLabel(int amount) { Show(m_giveAmountLabel, std::to_string(amount)); }
    void SetTakeAmountLabel(int amount) { Show(m_takeAmountLabel, std::to_string(amount)); }
    void SetGiveIcon(SpritePtr sprite) { Show(m_giveIconImage, std::move(sprite)); }
    void SetTakeIcon(SpritePtr sprite) { Show(m_takeIconImage, std::move(sprite)); }
    void SetGiveBackground(SpritePtr sprite) { Show(m_giveBackgroundImage, std::move(sprite)); }
    void SetTakeBackground(SpritePtr sprite) { Show(m_takeBackgroundImage, std::move(sprite)); }

    void Describe(engine::Fields& f) override;

private:
    static void Show(const engine::Ref<engine::Label>& label, const std::string& text);
    static void Show(const engine::Ref<engine::Image>& image, SpritePtr sprite);

    engine::Ref<engine::Label> m_nameLabel, m_timeLabel, m_giveAmountLabel, m_takeAmountLabel;
    engine::Ref<engine::Image> m_avatarImage, m_giveIconImage, m_takeIconImage, m_giveBackgroundImage, m_takeBackgroundImage;
};

class FMSocialLogScreen : public world::FMArbitratedWorldPopup {
public:
    engine::Shared<engine::Template> EntryPrefab;
    engine::Ref<engine::SceneObject> ScrollViewTransform;  // the parent of the rows, which lays them out by itself
    engine::Ref<engine::SceneObject> List, NothingYet;     // either the list is shown, or a text in its place
    engine::Ref<foundation::LocalisedTextLabel> NothingYetText;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVSocialLogScreen : public hud::FVTabScreen {
public:
    explicit FVSocialLogScreen(FMSocialLogScreen& mono) : hud::FVTabScreen(mono), m_derivedFlowMono(mono) {}

    void PopulateLogEntries(const social::TradeRecords& records);
    // Called in each frame: an old player's trades are hundreds, and each asks for its partner's name.
    void AddEntriesInSight();

protected:
    void StateEntry_Presenting() override;
    void StateExit_Dismissing() override;

private:
    void ShowNothingYet(bool isShown);
    void AddEntry(const social::TradeRecord& entry);
    void ShowPlayer(SocialLogEntryMono& row, const social::BrisaProfile& profile);
    // Puts name and face into a row when they are known. Until then, and without a network, it is just another player.
    engine::Task<> FetchPlayer(engine::Ref<SocialLogEntryMono> row, std::string playerId);

    FMSocialLogScreen& m_derivedFlowMono;
    bool m_isTooEarly = false;
    decltype(social::TradeRecords::SharedStateListEntries) m_records;  // the latest first
    // the rows made so far, for the first of m_records
    engine::List<engine::Ref<engine::SceneObject>> m_logEntries;
    // the profiles that were asked for, by the player's id
    std::map<std::string, engine::Task<std::optional<social::BrisaProfile>>> m_profiles;
    std::optional<content::CASK> m_pictures;
};

// The tab that lists the player's past trades. It asks for patience until they have been fetched, says so when they can't be, and goes
// on trying.
class FSSocialLogScreen : public framework::Screen<hud::FSTabScreen, FMSocialLogScreen, FVSocialLogScreen> {
public:
    explicit FSSocialLogScreen(world::WorldSceneServices& services);

protected:
    void StateEntry_Attaching() override;
    void StateUpdate_Active() override;
    void StateExit_Active() override;

private:
    void AskForTrades();

    std::optional<engine::Task<social::TradeRecords>> m_sharedStateTask;
    std::optional<engine::Task<>> m_pauseAfterFailure;
};

}  // namespace world_ui
