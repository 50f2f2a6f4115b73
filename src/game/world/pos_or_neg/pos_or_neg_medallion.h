#pragma once

#include "game/hud/medallions/medallion_factory.h"
#include "game/hud/medallions/medallion_holders.h"
#include "game/hud/medallions/timed_medallion.h"
#include "kit/framework/flow/flow_input.h"
#include "rules/account/facets/game_account_inventory.h"

namespace account {
class GameAccount;
}
namespace presentation {
class AnimationFSMMono;
}

namespace world {

// The medallion's button. Without a connection it says so, and opens nothing.
class SocialMedallionMono : public framework::FIButton {
public:
    hud::MedallionHudAlignmentEnum MedallionHudAlignment{};
    int MedallionPriority = 0;
    engine::Ref<engine::SceneObject> CurrencyTweenSpawnCircleCenter, CurrencyTweenSpawnCircleBoundary, CurrencyTweenDestination;
    engine::Ref<presentation::AnimationFSMMono> MedallionAnimator;
    engine::Listeners<> OnPressedWithNoConnection;

    void SetMainLabel(const std::string& text);
    void SetNotificationImageState(bool isShown) { m_notificationObject->SetActive(isShown); }
    void SetConnectionImageState(bool isShown) { m_connectionIssueObject->SetActive(isShown); }
    void ShowConnectionIssueMessage();

    void OnPressed() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_mainLabel;
    engine::Ref<engine::SceneObject> m_notificationObject, m_connectionIssueObject;
    engine::Ref<presentation::AnimationFSMMono> m_connectionIssueMessageAnim;
};

// Counts the player's cards, as far as they have been seen to arrive.
class PosOrNegSocialFeatureMedallionView : public hud::HierarchySortableMedallionView,
                                           public hud::IMedallionView,
                                           public hud::IInteractiveMedallion,
                                           public hud::IMedallionRewardCeremonyParticipant {
public:
    PosOrNegSocialFeatureMedallionView(SocialMedallionMono& mono, const WorldSceneServices& services);

    const std::string& MedallionId() const override;
    bool IsMarkedForDestruction() const override { return m_isMarkedForDestruction; }
    int MedallionPriority() const override { return m_mono->MedallionPriority; }
    void SetSiblingIndex(int index) override { m_mono->Object().SetSiblingIndex(index); }
    framework::IFlowInput& FlowInputComponent() const override { return *m_mono; }
    void Update() override {}
    void Refresh() override {}
    void Release() override;

    events::MedallionCeremonyType CeremonyType() const override { return events::MedallionCeremonyType::CardFeature; }
    engine::SceneObject& StreamCeremonyParent() override { return m_mono->Object(); }
    engine::SceneObject& StreamSpawnPosition() override { return *m_mono->CurrencyTweenSpawnCircleCenter; }
    float StreamSpawnRadius() const override;
    engine::SceneObject& StreamDestinationPosition() override { return *m_mono->CurrencyTweenDestination; }
    // The medallion has no arrival to play: it moves when its count does.
    void PlayArrivalAnimation() override {}
    void StopArrivalAnimation() override {}

private:
    void Bind(account::GameAccount& account);
    void ShowCount(std::int64_t count);
    void OnInventoryChanged(account::InventoryTypeEnum type, std::int64_t count, std::int64_t delta,
                            const account::CurrencyTransactionInfo&);
    void OnConnectionStatusChanged(bool isConnected) { m_mono->SetConnectionImageState(!isConnected); }
    void OnPressedWithNoConnection();

    const engine::Ref<SocialMedallionMono> m_mono;
    const WorldSceneServices& m_services;
};

class PosOrNegSocialFeatureMedallionCreator : public hud::MedallionFactory {
public:
    static constexpr const char* k_medallionIdentifier = "PosOrNegSocialFeature";
    static constexpr const char* k_medallionPath = "EVENTS/SOCIALFEATURE/PosOrNegSocialFeatureMedallion.prefab";

    hud::MedallionViewList TryCreateMedallionViews(const std::string& identifier, hud::MedallionViewHolderMono& holders,
                                                   WorldSceneServices& services, const hud::MedallionViews& existing) override;
};

}  // namespace world
