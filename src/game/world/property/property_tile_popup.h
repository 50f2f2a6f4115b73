#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/rewards/ceremonies/game_ceremony_message_helper.h"
#include "game/world/property/property_deed_card_ui.h"
#include "game/world/property/property_popup_mono.h"
#include "game/world_ui/menus/cities/deed_card_collection_progress_bar.h"

namespace account {
class GameAccountPropertyPortfolio;
}
namespace framework {
class NamedEventAnimationTrigger;
}

namespace world {

// Shows a deed that the player has just been given, with its reward, and the whole group if it completes one. Afterwards the
// tile gets its deed, house or hotel.
class FSPropertyTile : public framework::Screen<FSWorldTileBase, PrerequisiteVariant<class FMPropertyTile>, class FVPropertyTile> {
public:
    FSPropertyTile(WorldSceneServices& services, const board::IPropertyTileInfo& tile) : Screen(services, tile), m_propertyTile(tile) {}

protected:
    std::string AnalyticsContext() const override { return "automatic"; }

    void StateEntry_Attaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    const board::IPropertyTileInfo& m_propertyTile;
};

// The popup's component. Its clips tell of "PlayRewardCollect" and "ProgressBarFill".
class FMPropertyTile : public FMWorldVariant {
public:
    using Cards = engine::List<engine::Ref<ConfigurableDeedCardMono>>;

    engine::Ref<ConfigurableDeedCardMono> PropertyDeedCardMono;
    Cards PropertyGroupLength2, PropertyGroupLength3;  // cards for the other deeds of a complete group
    engine::Shared<DeedCardConfigurationSO> DeedCardConfiguration;
    engine::Ref<presentation::DeedCardCollectionProgressBarMono> DeedCardCollectionProgressBarMono;
    engine::Ref<rewards::RewardCollectedMono> RewardCollectedMono;
    engine::Ref<framework::NamedEventAnimationTrigger> AnimationEventTrigger;
    WorldHUDBids ArbitrationPreferences;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FMPropertyTileDeedCollection : public FMPropertyTile {};

// The popup's view. A tap skips to the last picture.
class FVPropertyTile : public FVWorldTileBase {
public:
    // The name of the behaviour with which a tile shows a new deed at that level of the board.
    static const char* PropertyGroupLevelToTileBehaviour(int level) {
        return level == 0 ? "DeedCardBoardTuck" : level == 1 ? "AddHouse" : "AddHotel";
    }

    explicit FVPropertyTile(FMPropertyTile& mono);

    using FVWorldTileBase::Init;
    void Init(const board::IPropertyTileInfo& tile, const account::GameAccountPropertyPortfolio& portfolio,
              const board::IDeedCardCollectionRewardsProvider& rewardsProvider);

protected:
    PreferencesList SharedUIPrefs() const override { return m_popup.ArbitrationPreferences; }
    std::string PresentAnimName() const override { return m_hasPropertyGroup ? "ShowPreComplete" : "Show"; }
    std::string DismissAnimName() const override { return m_hasPropertyGroup ? GroupAnimName("Hide") : "Hide"; }

    void StateEntry_Presenting() override;
    void StateUpdate_Presenting() override;
    void StateExit_Presenting() override;
    engine::Routine PresentSequence() override;
    engine::Routine DismissSequence() override;
    void StateExit_Dismissing() override;

private:
    std::string GroupAnimName(const std::string& stem) const { return stem + std::to_string(m_numPropertiesOwnedInGroup); }
    PropertyDeedCardUI MakeCard(ConfigurableDeedCardMono& card, const board::IDeedCardCollectionRewardsProvider& rewardsProvider) const;
    void InitGroupCards(const board::IDeedCardCollectionRewardsProvider& rewardsProvider);
    void OnPlayRewardCollect();
    void OnProgressBarFill();
    bool StepPresentSequences();
    bool TrySkipCeremony();
    void AnnounceNewDeed();

    FMPropertyTile& m_popup;
    engine::Maybe<const board::IPropertyInfo> m_propertyInfo;
    int m_propertyGroupLevel = 0;
    int m_numPropertiesOwnedInGroup = 0;  // including the new one
    int m_numPropertiesOwned = 0;         // how many deeds of the board the player has won, over all its levels
    int m_maxProgress = 0;
    bool m_hasPropertyGroup = false;

    std::optional<PropertyDeedCardUI> m_propertyDeedCardView;
    std::optional<presentation::DeedCardCollectionProgressBarView> m_deedCardCollectionProgressBarView;
    std::optional<rewards::GameCeremonyMessageHelper> m_messager;
    bool m_isNewDeedAnnounced = false;
    std::vector<engine::Routine> m_activePresentSequences;  // started by the popup's clip
};

}  // namespace world
