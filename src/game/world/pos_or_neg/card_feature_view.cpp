/*
 * Builds the shared parts of the card popups as the flow moves through its states: the player list
 * and the card bar in Initializing, the bar's numbers in Presenting, and the closed list on
 * leaving Dismissing. The base class's handler is called last each time.
 */
#include "game/world/pos_or_neg/card_feature_view.h"

#include "engine/data/fields.h"
#include "kit/presentation/hud_widgets/progress_bar_mono.h"
#include "kit/presentation/hud_widgets/progress_bar_view.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"

namespace world {

void FMCardFeatureBase::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("InventoryCardProgressMono", InventoryCardProgressMono)("PlayerListMono", PlayerListMono);
}

FVCardFeatureBase::FVCardFeatureBase(FMCardFeatureBase& mono) : FVWorldBase(mono), m_base(mono) {}

FVCardFeatureBase::~FVCardFeatureBase() = default;

void FVCardFeatureBase::StateEntry_Initializing() {
    m_playerListView.emplace(*m_base.PlayerListMono, *m_services);
    m_cardInventoryItemProgressBarView = std::make_unique<presentation::ProgressBarView>(
        m_services->localisationService->LocalisationManager(), *m_base.InventoryCardProgressMono);
    // Comes after both views are made, so that they exist for whatever the base does on entry.
    FVWorldBase::StateEntry_Initializing();
}

void FVCardFeatureBase::StateEntry_Presenting() {
    // Without a maximum the bar is not set at all.
    if (const auto maximum = MaximumCardCount()) m_cardInventoryItemProgressBarView->Set(CardCount(), *maximum);
    FVWorldBase::StateEntry_Presenting();
}

void FVCardFeatureBase::StateExit_Dismissing() {
    m_playerListView->HideImmediately();
    FVWorldBase::StateExit_Dismissing();
}

int FVCardFeatureBase::CardCount() const {
    return m_services->accountService->Account().Inventory().GetQuantity(account::InventoryTypeEnum::SocialFeatureCard);
}

std::optional<int> FVCardFeatureBase::MaximumCardCount() const {
    return m_services->accountService->Account().Inventory().TryGetMaximumPermittedAmount(account::InventoryTypeEnum::SocialFeatureCard);
}

}  // namespace world
