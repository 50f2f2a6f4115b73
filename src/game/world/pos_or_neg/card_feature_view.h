/*
 * Holds the scene references and the view logic that card popups can derive from. The list and the
 * bar exist from StateEntry_Initializing on, so a derived class that overrides that method must
 * call this version, and must touch neither of them before.
 */
#pragma once

#include "game/framework/world_flow_bases.h"
#include "game/world/pos_or_neg/player_list.h"

namespace presentation {
class ProgressBarMono;
class ProgressBarView;
}  // namespace presentation

namespace world {

// What the popups with and without a card have in common: the player's cards on a bar, and the list of other players.
class FMCardFeatureBase : public FMWorldBase {
public:
    engine::Ref<presentation::ProgressBarMono> InventoryCardProgressMono;
    engine::Ref<PosOrNegSocialFeaturePlayerListMono> PlayerListMono;

    void Describe(engine::Fields& f) override;
};

class FVCardFeatureBase : public FVWorldBase {
public:
    static constexpr const char* k_playerSelectToggleMessage = "PlayerSelectToggle";
    static constexpr const char* k_infoButtonMessage = "Info";

    explicit FVCardFeatureBase(FMCardFeatureBase& mono);
    // Defined in the source file, where ProgressBarView is a complete type that the unique_ptr can
    // delete.
    ~FVCardFeatureBase() override;

    // Dereferences an optional that is empty until StateEntry_Initializing has run.
    PosOrNegSocialFeaturePlayerListView& PlayerList() { return *m_playerListView; }

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUD(1); }
    void StateEntry_Initializing() override;
    void StateEntry_Presenting() override;
    void StateEntry_Backgrounding() override { GoToAnimation("Background"); }
    void StateEntry_Foregrounding() override { GoToAnimation("Foreground"); }
    void StateExit_Dismissing() override;

    int CardCount() const;
    // Empty if the inventory gives no maximum for these cards.
    std::optional<int> MaximumCardCount() const;

    std::unique_ptr<presentation::ProgressBarView> m_cardInventoryItemProgressBarView;

private:
    FMCardFeatureBase& m_base;
    std::optional<PosOrNegSocialFeaturePlayerListView> m_playerListView;
};

}  // namespace world
