#include "game/world/flow/double_roll.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/rewards/ceremonies/reward_collected_mono.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/world/flow/avatar_move.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "rules/account/game_account_service.h"
#include "rules/board/runtime/board_service.h"

namespace world {

static const engine::Registered<FMDoubleRoll> s_doubleRoll;

FSDoubleRoll::FSDoubleRoll(WorldSceneServices& services, FVDoubleRollConfig flowViewConfig, bool automove)
    : Screen(services),
      m_reward(std::make_shared<account::InventoryItem>(services.boardService->ActiveDiceContext().Currency, 1)),
      m_flowViewConfig(std::move(flowViewConfig)),
      m_automove(automove) {}

void FSDoubleRoll::OnViewProvided() {
    FSWorldBase::OnViewProvided();
    if (const auto view = View()) {
        view->Init(m_reward);
        view->ApplyConfig(m_flowViewConfig.TitleLocaKey);
    }
}

void FSDoubleRoll::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    AwardReward();
}

void FSDoubleRoll::AwardReward() const {
    m_services.accountService->Account().Inventory().ModifyQuantity(m_reward->InventoryType(), m_reward->Amount(),
                                                                    {account::CurrencyChangeReason::Award, "DoubleRoll"});
}

void FSDoubleRoll::StateUpdate_Active() {
    if (m_automove) {
        Stack()->Swap(NewState<FSAvatarMove>(m_services.boardService->DiceRoller().RolledAmount()));
    } else {
        Stack()->Pop();
    }
}

void FMDoubleRoll::SetTitleLabel(const std::string& key) {
    for (const auto& label : m_titleLabels) label->LocaliseWithKey(key);
}

void FMDoubleRoll::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("RewardUIElementMono", RewardUIElementMono)("InventoryAtlas", InventoryAtlas)("RewardCollectedMono", RewardCollectedMono);
    f("RegularDiceRewardObject", RegularDiceRewardObject)("GoldDiceRewardObject", GoldDiceRewardObject)("TitleLabels", m_titleLabels);
}

std::unique_ptr<framework::FlowView> FMDoubleRoll::CreateFlowView() { return std::make_unique<FVDoubleRoll>(*this); }

FVDoubleRoll::FVDoubleRoll(FMDoubleRoll& mono) : FVWorldBase(mono), m_derivedMono(mono) {}

FVDoubleRoll::~FVDoubleRoll() = default;

void FVDoubleRoll::Init(std::shared_ptr<const account::InventoryItem> reward) {
    m_reward = std::move(reward);
    m_rewardView = rewards::RewardUIElementFactory::CreateView(m_reward, *m_derivedMono.RewardUIElementMono,
                                                               m_derivedMono.InventoryAtlas->TryGetSprite(m_reward->ItemName()));
    m_derivedMono.RewardUIElementMono->SetVisibility(true);
    m_derivedMono.RewardCollectedMono->Object().SetActive(false);
    m_derivedMono.RegularDiceRewardObject->SetActive(m_reward->InventoryType() == account::InventoryTypeEnum::Dice);
    m_derivedMono.GoldDiceRewardObject->SetActive(m_reward->InventoryType() == account::InventoryTypeEnum::EndOfContentDice);
}

void FVDoubleRoll::ApplyConfig(const std::string& titleLocaKey) {
    if (!titleLocaKey.empty()) m_derivedMono.SetTitleLabel(titleLocaKey);
}

engine::Routine FVDoubleRoll::PresentSequence() {
    co_yield FVWorldBase::PresentSequence();

    rewards::RewardCollectedMono& collected = *m_derivedMono.RewardCollectedMono;
    m_derivedMono.RewardUIElementMono->SetVisibility(false);
    collected.Object().SetActive(true);
    collected.Init(m_reward);
    collected.PlayCollectedAnimation();
    while (collected.IsCollectAnimationPlaying()) co_yield engine::k_nextFrame;
}

}  // namespace world
