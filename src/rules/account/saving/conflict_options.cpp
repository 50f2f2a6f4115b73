#include "rules/account/saving/conflict_options.h"

#include <fmt/core.h>

#include "engine/data/members.h"
#include "kit/foundation/json.h"
#include "rules/account/facets/inventory_copy.h"
#include "rules/account/game_account_service.h"
#include "services/backend/social/relinking.h"

namespace account {

using Locality = GameAccountConflictOptionLocalityEnum;

ConflictOptionBase::ConflictOptionBase(GameAccountConflictOptionLocalityEnum locality, std::shared_ptr<GamePlayerState> state,
                                       inventory::InventoryStatePtr inventory, GameAccountService& accounts)
    : Locality(locality),
      State(std::move(state)),
      Account(accounts.CreateGameAccountFromData(State->AccountData->Clone())),
      Inventory(std::move(inventory)) {}

bool ConflictOptionBase::IsFurtherThan(const ConflictOptionBase& other) const {
    const auto progress = [](const ConflictOptionBase& option) {
        return std::pair(option.Account->Board().GetBoardIndex(), option.Account->MatchGameProgress().GetLevelIndex());
    };
    return progress(*this) > progress(other);
}

int ConflictOptionBase::GetQuantityForInventoryType(InventoryTypeEnum type) const {
    const auto quantityOf = [&](InventoryTypeEnum each) {
        const inventory::ItemInstancePtr item = Inventory ? Inventory->Find(engine::EnumName(each)) : nullptr;
        return item ? item->RawQuantity : Account->Inventory().GetQuantity(each);
    };
    GameAccountData& data = *State->AccountData;
    // If the game's inventory got lost on its way to the backend, the copy's quantities are shown: the player would get these.
    const auto lost = GameAccountInventory::HoldsQuantities(data)
                          ? std::nullopt
                          : InventoryCopy::TryGetLost(data, quantityOf(InventoryTypeEnum::ClientSaveTag));
    const int* const quantity = lost ? lost->Find(type) : nullptr;
    return quantity ? *quantity : quantityOf(type);
}

bool ConflictOptionBase::ClientSaveTagsMatch(const ConflictOptionBase& other) const {
    const std::optional<std::string> tag = Account->ClientSaveTag().Tag();
    return tag && tag == other.Account->ClientSaveTag().Tag();
}

std::string ConflictOptionBase::ToString() const {
    return fmt::format("State: {}\nGameAccount (data): {}\nInventory: {}", engine::WriteJson(State->Write()),
                       engine::WriteJson(engine::WriteMembers(*Account->PrepareForSave())),
                       Inventory ? foundation::Json::Serialize(*Inventory) : "null");
}

bool ConcurrentPlayConflictOption::PrepareToApplyOption(GamePlayerStateService& stateService) const {
    const auto conflict = stateService.ConflictInfo();
    if (!conflict) return false;
    if (Locality == Locality::Remote) {
        conflict->SetToKeepRemote();
        return true;
    }
    conflict->SetToKeepLocal();
    State->AccountData = Account->PrepareForSave()->Clone();
    if (conflict->StateMergeOperation) conflict->StateMergeOperation->local = State;
    return true;
}

std::shared_ptr<GameAccountConflictOptions> GameAccountConflictOptions::TryCreateConflictOptions(
    const backend::GetRelinkingPlayersResult& relink, GameAccountService& accounts) {
    if (!relink.remotePlayerState) return nullptr;
    const auto local = GamePlayerState::TryRead(relink.localPlayerState), remote = GamePlayerState::TryRead(relink.remotePlayerState->data);
    if (!local || !remote) return nullptr;
    // The local option shows the quantities of this inventory, as the switch that keeps the device's game takes the same one.
    if (relink.localInventoryState) local->CopyQuantitiesTo(*relink.localInventoryState);
    const auto remoteInventory = relink.remoteInventoryState ? relink.remoteInventoryState->InventoryState : nullptr;
    return std::make_shared<GameAccountConflictOptions>(
        std::make_shared<SocialLinkingConflictOption>(Locality::Local, local, relink.localInventoryState, accounts),
        std::make_shared<SocialLinkingConflictOption>(Locality::Remote, remote, remoteInventory, accounts));
}

engine::Maybe<const ConflictOptionBase> GameAccountConflictOptions::GetOptionForIndex(int index) const {
    return index >= 0 && index < OptionCount() ? m_options[static_cast<std::size_t>(index)].get() : nullptr;
}

int GameAccountConflictOptions::GetIndexForOption(const ConflictOptionBase& option) const {
    return &option == &Local() ? 0 : &option == &Remote() ? 1 : -1;
}

}  // namespace account
