#include "game/match_scene/boosts/in_game_boosts.h"

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/widgets/passing_bubble.h"
#include "rules/account/game_account.h"
#include "rules/match_scene/boosts/boost_unlocks.h"

namespace match_scene {

static const engine::Registered<InGameBoostButtonMono> s_button;
static const engine::Registered<FIInGameBoostBtn> s_input;

InGameBoost::InGameBoost(account::GameAccountProvider& gameAccountService, account::InGameBoostType type,
                         MatchGameBoostUnlockService& matchGameBoostUnlockService, bool isForSale)
    : m_gameAccountService(gameAccountService),
      m_type(type),
      m_matchGameBoostUnlockService(matchGameBoostUnlockService),
      m_isForSale(isForSale) {
    gameAccountService.ActiveGameAccountChanged.Add(this, &InGameBoost::OnActiveAccountChanged);
    OnActiveAccountChanged(gameAccountService.Account());
}

void InGameBoost::OnActiveAccountChanged(account::GameAccount& account) {
    account.Inventory().AddDelegate(InventoryType(), {this, &InGameBoost::OnInventoryChanged});
}

int InGameBoost::Quantity() const { return m_gameAccountService.Account().Inventory().GetQuantity(InventoryType()); }

bool InGameBoost::TrySelect() {
    if (m_selected || Quantity() < 1) return false;
    m_selected = true;
    return true;
}

bool InGameBoost::TryDeselect() { return std::exchange(m_selected, false); }

int InGameBoost::GetBoostUnlockLevel() const { return m_matchGameBoostUnlockService.GetInGameBoostUnlockLevel(m_type); }

void InGameBoostButtonMono::Describe(engine::Fields& f) {
    f("ButtonTopUnselected", m_buttonTopUnselected)("ButtonTopSelected", m_buttonTopSelected)("ButtonTopLocked", m_buttonTopLocked);
    f("Notification", m_notification)("PlusButton", m_plusButton)("CheckNotification", m_checkNotification);
    f("FreeUseIndicator", m_freeUseIndicator)("QuantityText", m_quantityText)("InGameBoostType", m_inGameBoostType);
    f("LockedTooltipAnimation", m_lockedTooltipAnimation)("LockedTooltipText", m_lockedTooltipText);
    f("LockedTooltipLocKey", m_lockedTooltipLocKey)("LockedTooltipAnimationState", m_lockedTooltipAnimationState);
}

void InGameBoostButtonMono::SetInGameBoost(InGameBoost& boost) {
    if (m_inGameBoost) m_inGameBoost->BoostQuantityChanged.Remove(this, &InGameBoostButtonMono::OnQuantityChanged);
    m_inGameBoost = boost;
    boost.BoostQuantityChanged.Add(this, &InGameBoostButtonMono::OnQuantityChanged);
    OnQuantityChanged(boost.Quantity());
}

void InGameBoostButtonMono::OnQuantityChanged(int quantity) {
    m_quantity = quantity;
    if (m_quantityText) m_quantityText->SetText(std::to_string(quantity));
    m_state = InGameBoostButtonState::None;
}

void InGameBoostButtonMono::OnUpdate() {
    using enum InGameBoostButtonState;
    if (!m_inGameBoost) return;
    const auto state = m_inGameBoost->Locked ? Locked : m_inGameBoost->Selected() ? Selected : Unlocked;
    if (state != m_state) Show(state);
    if (state == Locked && m_inGameBoost->ShowLockedTooltip) ShowLockedTooltip();
}

void InGameBoostButtonMono::Show(InGameBoostButtonState state) {
    using enum InGameBoostButtonState;
    m_state = state;
    const auto show = [](const engine::Ref<engine::SceneObject>& part, bool isShown) {
        if (part) part->SetActive(isShown);
    };
    const bool isFree = m_inGameBoost->FreeUseActive;
    show(m_buttonTopLocked, state == Locked);
    show(m_buttonTopSelected, state == Selected);
    show(m_buttonTopUnselected, state == Unlocked);
    show(m_notification, state == Unlocked && !isFree && m_quantity >= 1);
    show(m_plusButton, state == Unlocked && !isFree && m_inGameBoost->CanBeBought());
    show(m_freeUseIndicator, state == Unlocked && isFree);
    show(m_checkNotification, false);
}

void InGameBoostButtonMono::ShowLockedTooltip() {
    m_inGameBoost->ShowLockedTooltip = false;
    if (!m_lockedTooltipAnimation || !m_lockedTooltipText) return;
    presentation::PassingBubble::EndAllIn(*Object().Parent());
    m_lockedTooltipText->LocaliseWithKey(m_lockedTooltipLocKey, {m_inGameBoost->GetBoostUnlockLevel()});
    m_lockedTooltipAnimation->Play(m_lockedTooltipAnimationState);
}

void FIInGameBoostBtn::OnPressed() {
    const auto button = Object().Find<InGameBoostButtonMono>();
    SendMessage(std::make_shared<FIInGameBoostButtonMessage>(*this, button->InGameBoostType()));
}

}  // namespace match_scene
