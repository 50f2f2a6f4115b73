#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/base/ref.h"
#include "services/inventory/catalog/inventory_state.h"

namespace backend {
struct GetRelinkingPlayersResult;
}

namespace account {

class GameAccount;
class GameAccountService;
class GamePlayerState;
class GamePlayerStateService;
enum class InventoryTypeEnum;

enum class GameAccountConflictOptionLocalityEnum { Undefined, Local, Remote };

// One side of a conflict: a game that the player may keep. Its account is only to be looked at; it is not the active one.
class ConflictOptionBase {
public:
    ConflictOptionBase(GameAccountConflictOptionLocalityEnum locality, std::shared_ptr<GamePlayerState> state,
                       inventory::InventoryStatePtr inventory, GameAccountService& accounts);
    virtual ~ConflictOptionBase() = default;

    const GameAccountConflictOptionLocalityEnum Locality;
    const std::shared_ptr<GamePlayerState> State;
    const std::shared_ptr<GameAccount> Account;
    const inventory::InventoryStatePtr Inventory;  // may be empty

    // Whether more has been played in this side's game.
    bool IsFurtherThan(const ConflictOptionBase& other) const;
    int GetQuantityForInventoryType(InventoryTypeEnum type) const;
    // Whether both sides are the very same save. Its inventory is sent last and may have got lost on the way.
    bool ClientSaveTagsMatch(const ConflictOptionBase& other) const;
    std::string ToString() const;
};

// A side of a conflict between two devices of one player.
class ConcurrentPlayConflictOption : public ConflictOptionBase {
public:
    using ConflictOptionBase::ConflictOptionBase;

    // Makes this the side that ResolveConflict keeps. False when the service knows of no conflict.
    bool PrepareToApplyOption(GamePlayerStateService& stateService) const;
};

// A side of a conflict between this device's player and the one whom a social account belongs to.
class SocialLinkingConflictOption : public ConflictOptionBase {
public:
    using ConflictOptionBase::ConflictOptionBase;
};

// What the player chooses from: the device's game first, then the backend's. The one in which he is further is selected until he
// selects another.
class GameAccountConflictOptions {
public:
    using Option = std::shared_ptr<ConflictOptionBase>;

    GameAccountConflictOptions(Option local, Option remote)
        : m_options{std::move(local), std::move(remote)}, m_selectedOption(Remote().IsFurtherThan(Local()) ? 1 : 0) {}
    // Makes the options from the backend's answer to a sign-in; none unless it has found a game on both sides.
    static std::shared_ptr<GameAccountConflictOptions> TryCreateConflictOptions(const backend::GetRelinkingPlayersResult& relink,
                                                                                GameAccountService& accounts);

    const ConflictOptionBase& Local() const { return *m_options[0]; }
    const ConflictOptionBase& Remote() const { return *m_options[1]; }
    int OptionCount() const { return static_cast<int>(m_options.size()); }
    // The option at that index; none for an index that no option has.
    engine::Maybe<const ConflictOptionBase> GetOptionForIndex(int index) const;
    // The option's index; -1 when it isn't one of these options.
    int GetIndexForOption(const ConflictOptionBase& option) const;

    int SelectedOption() const { return m_selectedOption; }
    engine::Maybe<const ConflictOptionBase> Selected() const { return GetOptionForIndex(m_selectedOption); }
    void SelectOption(int index) { m_selectedOption = index; }
    void SelectOption(const ConflictOptionBase& option) { SelectOption(GetIndexForOption(option)); }

private:
    const std::array<Option, 2> m_options;
    int m_selectedOption;
};

}  // namespace account
