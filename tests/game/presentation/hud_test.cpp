#include <gmock/gmock.h>

#include "app/bootstrap/game_client_quality_resolver.h"
#include "engine/app/screen.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/framework/level_variants.h"
#include "game/hud/match_level_button_view.h"
#include "game/presentation/counters/currency_views.h"
#include "game/presentation/profile/profile_image_views.h"
#include "kit/content/content_service.h"
#include "kit/content/packs/app_pack.h"
#include "kit/presentation/layout/rect_position_data.h"
#include "kit/presentation/layout/screen_safe_area_container.h"
#include "log_lines.h"
#include "rules/account/player_device.h"
#include "rules/account/progress/end_of_content_state_provider.h"
#include "rules/social/brisa_profile.h"
#include "rules/social/image_downloader.h"
#include "test_files.h"

namespace presentation {
namespace {

using account::InventoryTypeEnum;

// The game's counters and labels over a player's account.
class HudTest : public testing::Test {
protected:
    HudTest() {
        device.engine.GetAssets().AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{
            {"Lives.json",
             R"({"Type": "Template", "Data": {"Name": "Lives", "Components": [{"Type": "LivesViewMono", "Data": {"Key": "Lives",
                "Label": "Text:Label", "Icon": "Text", "DetailLabel": "Time:Label", "AddLivesButtonContainer": "Add"}}],
                "Children": [{"Name": "Text", "Rect": {}, "Components": [{"Type": "Label"}]}, {"Name": "Time", "Rect": {}, "Components": [{"Type": "Label"}]}, {"Name": "Add"}]}})"},
            {"Level.json", R"({"Type": "Template", "Data": {"Name": "Level", "Rect": {}, "Components": [{"Type": "LocalisedTextLabel"},
                {"Type": "MatchLevelButtonMono", "Data": {"LevelNumberText": ":LocalisedTextLabel"}}]}})"},
            {"Avatar.json", R"({"Type": "Template", "Data": {"Name": "Avatar", "Rect": {}, "Components": [{"Type": "Image"},
                {"Type": "ProfileImageViewMono", "Data": {"Image": ":Image"}}]}})"}}));
    }

    engine::SceneObject& Make(const char* name) {
        return device.engine.GetStage().Create(*device.engine.GetAssets().Load<engine::Template>(name));
    }
    static std::string Text(const engine::SceneObject& object) { return object.Find<engine::Label>()->Text(); }

    LogLines log;
    PlayerDevice device;
    GameRun game{device};
};

TEST_F(HudTest, CountersShowWhatThePlayerHasSeenArrive) {
    engine::SceneObject& money = Make("Hud/Counter");
    engine::SceneObject& lives = Make("Lives");
    // This is the first whole number that a float can't hold.
    game.Account().Inventory().SetQuantity(InventoryTypeEnum::Money, 16777217, {});
    CurrencyViewBarController bar(game.accounts, {*money.Find<InventoryObserverViewMono>(), *lives.Find<InventoryObserverViewMono>()},
                                  game.lives);
    EXPECT_EQ(Text(*money.FindChild("Text")), "16777217");
    EXPECT_TRUE(bar.TryGetInventoryStreamDestination(InventoryTypeEnum::Money));
    EXPECT_FALSE(bar.TryGetInventoryStreamDestination(InventoryTypeEnum::Dice));

    const auto reward =
        game.Account().DeferredInventory().TryCreateDeferredTransaction("Won", InventoryTypeEnum::Money, 100, {}, true, true);
    EXPECT_EQ(Text(*money.FindChild("Text")), "16777217");
    reward->Deduct(25);
    EXPECT_EQ(Text(*money.FindChild("Text")), "16777242");
    reward->DeductAll();
    EXPECT_EQ(Text(*money.FindChild("Text")), "16777317");
    const auto heldBack =
        game.Account().DeferredInventory().TryCreateDeferredTransaction("Won", InventoryTypeEnum::Money, 100, {}, true, true);
    game.Account().Inventory().SetQuantity(InventoryTypeEnum::Money, 20, {});
    EXPECT_EQ(Text(*money.FindChild("Text")), "0") << "he has spent some that he hasn't seen arrive";
    heldBack->DeductAll();
    EXPECT_EQ(Text(*money.FindChild("Text")), "20");

    game.lives.RefillLives();
    game.lives.Update();
    EXPECT_EQ(Text(*lives.FindChild("Text")), "5");
    EXPECT_EQ(Text(*lives.FindChild("Time")), "Full");
    EXPECT_FALSE(lives.FindChild("Add")->IsActive());
    game.lives.TryDeductLife();
    game.lives.Update();
    EXPECT_EQ(Text(*lives.FindChild("Time")), "10:00");
    EXPECT_TRUE(lives.FindChild("Add")->IsActive());
    const auto bought =
        game.Account().DeferredInventory().TryCreateDeferredTransaction("Bought", InventoryTypeEnum::Lives, 1, {}, true, true);
    game.lives.Update();
    EXPECT_EQ(Text(*lives.FindChild("Time")), "10:00") << "the bought life hasn't arrived yet";
    bought->DeductAll();
    game.lives.Update();
    EXPECT_EQ(Text(*lives.FindChild("Time")), "Full");

    const auto former = game.accounts.ActiveAccount();
    game.accounts.CreateNewAccount();
    EXPECT_EQ(Text(*money.FindChild("Text")), std::to_string(game.Count(InventoryTypeEnum::Money)));
    former->Inventory().SetQuantity(InventoryTypeEnum::Money, 5, {});
    EXPECT_NE(Text(*money.FindChild("Text")), "5");
}

TEST_F(HudTest, TheLevelButtonFollowsThePlayersProgress) {
    struct Stages : account::IEndOfContentStages {
        bool isOver = false;
        bool IsInEndOfContent() const override { return isOver; }
        bool IsPlayerParticipatingInEndOfContent() const override { return isOver; }
        bool IsAtStartOfEndOfContent() const override { return false; }
        int GetStageIndex() const override { return 4; }
        bool IsInEndOfContentButNoActiveEndOfContentEvent() const override { return false; }
    } stages;
    engine::SceneObject& button = Make("Level");
    const hud::MatchLevelButtonView view(*button.Find<framework::MatchLevelButtonMono>(), game.accounts, game.texts, stages);
    EXPECT_EQ(Text(button), "Level 1");
    game.Account().MatchGameProgress().SetLevelIndex(12);
    EXPECT_EQ(Text(button), "Level 12");
    stages.isOver = true;
    stages.OnEndOfContentStageChange.Raise();
    EXPECT_EQ(Text(button), "Stage 4");
}

TEST_F(HudTest, APictureThatCannotBeFetchedStaysThePlayersChoice) {
    struct Downloader : social::IImageDownloader {
        std::vector<engine::TaskSource<std::shared_ptr<engine::Sprite>>> asked;
        engine::Task<std::shared_ptr<engine::Sprite>> RequestSprite(std::string) override { return asked.emplace_back().GetTask(); }
    } downloader;
    content::BaseContentService content(
        device.engine, std::make_unique<bootstrap::GameClientQualityResolver>(device.engine.GetAssets(), device.engine.GetPreferences(),
                                                                              framework::PrerequisitePackage()));
    content::AppPack::Mount(content.PackManager(), "assets");
    engine::SceneObject& frame = Make("Avatar");
    const auto shown = [&] {
        const auto& sprite = frame.Find<engine::Image>()->GetSprite();
        return sprite ? sprite->Name() : "none";
    };
    account::GameAccountPlayerProfile& profile = game.Account().PlayerProfile();
    ProfileAvatarViewController avatar(content.CAS(), downloader, *frame.Find<ProfileImageViewMono>());
    avatar.FollowActiveAccount(game.accounts);
    EXPECT_EQ(shown(), "Hotel");

    profile.SetSocialPictureUrl("https://example.com/me.png");
    profile.SetAvatarName(social::ProfileAvatarUtils::k_socialAvatarName);
    downloader.asked[0].SetResult(nullptr);
    device.engine.RunFrame(0.1f);
    EXPECT_EQ(shown(), "Hotel");
    EXPECT_EQ(profile.GetAvatarName(), "SocialPicture");

    profile.SetAvatarName("SocialPicture");
    downloader.asked[1].SetResult(device.engine.GetAssets().Load<engine::Sprite>("Kit/Parts/Star"));
    device.engine.RunFrame(0.1f);
    EXPECT_EQ(shown(), "Star");
    EXPECT_FLOAT_EQ(frame.LocalScale().x, 0.7f);

    profile.SetSocialPictureUrl("https://example.com/me-in-summer.png");
    EXPECT_EQ(downloader.asked.size(), 3u) << "a new picture must be asked for at once";

    profile.SetSocialPictureUrl("");
    profile.SetAvatarName("SocialPicture");
    EXPECT_EQ(profile.GetAvatarName(), "Hotel");
}

TEST_F(HudTest, PanelsKeepClearOfTheNotch) {
    const auto makePanel = [this](const std::string& members) -> engine::SceneObject& {
        device.engine.GetAssets().AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{
            {"Safe.json",
             R"({"Type": "Template", "Data": {"Rect": {}, "Components": [{"Type": "Canvas"}, {"Type": "ScreenSafeAreaContainer", "Data": {"Panels": ["Panel"])" +
                 members + R"(}}], "Children": [{"Name": "Panel", "Rect": {}}]}})"}}));
        return *Make("Safe").FindChild("Panel");
    };
    const auto anchorsOf = [](const engine::SceneObject& panel) {
        return glm::vec4(panel.Placement().anchorMin, panel.Placement().anchorMax);
    };
    const auto anchors = [&](const std::string& members) { return anchorsOf(makePanel(members)); };
    EXPECT_EQ(anchors(""), glm::vec4(0, 0, 1, 1));
    device.engine.GetScreen().SetNotch(108, 0, 0, 192);
    EXPECT_EQ(anchors(""), glm::vec4(0.1f, 0, 1, 0.9f));
    EXPECT_EQ(anchors(R"(, "SafeAreaType": "HorizontalOnly")"), glm::vec4(0.1f, 0, 1, 1));
    EXPECT_EQ(anchors(R"(, "SafeAreaType": "VerticalOnly")"), glm::vec4(0, 0, 1, 0.9f));
    EXPECT_EQ(anchors(R"(, "AllowanceMargin": [200, 96])"), glm::vec4(0, 0, 1, 0.95f));

    engine::Screen& screen = device.engine.GetScreen();
    screen.SetNotch(0, 0, 0, 192);
    const engine::SceneObject& panel = makePanel("");
    screen.SetSize({1080, 1920 - 192});
    screen.SetNotch(0, 0, 0, 0);
    device.engine.RunFrame(0.1f);
    EXPECT_EQ(anchorsOf(panel), glm::vec4(0, 0, 1, 1)) << "the system has taken the strip beside the notch away";
}

TEST_F(HudTest, APlacementChangesOnlyWhereItIsToldTo) {
    engine::SceneObject& tab = Make("Avatar");
    const engine::RectPlacement before = tab.Placement();
    RectPositionData taller;
    taller.sizeDelta.y = 300;
    taller.Apply(tab);
    EXPECT_EQ(tab.Placement().sizeDelta, glm::vec2(before.sizeDelta.x, 300));
    EXPECT_EQ(tab.Placement().anchoredPosition, before.anchoredPosition);
}

}  // namespace
}  // namespace presentation
