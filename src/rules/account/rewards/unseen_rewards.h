#pragma once

#include <optional>
#include <string>

#include "engine/base/list.h"
#include "services/inventory/items.h"

namespace engine {
class Fields;
}

namespace account {

enum class InventoryTypeEnum;

// What the player has been given on an occasion, and is yet to be shown. Whoever gives notes it in the same save, and the ceremony that
// shows it strikes it out. So whoever closes, ends or replaces a screen needs to know nothing: what is left is shown on the idle board,
// also when the game was closed meanwhile.
class UnseenRewards {
public:
    struct Gift {
        std::string occasion;  // the deferred context of the reward
        engine::List<inventory::ItemPtr> items;
        engine::List<inventory::ItemPtr> shards;  // what was drawn, if the only item is a pouch

        void Describe(engine::Fields& f);
    };

    // An event's own tokens are left out: they are counted on its screens.
    void Note(const std::string& occasion, const engine::List<inventory::ItemPtr>& items,
              const engine::List<inventory::ItemPtr>& shards = {});
    // The oldest gift of that occasion, for each ceremony shows one. Whether there was any.
    bool StrikeOut(const std::string& occasion);
    int Count() const { return m_gifts.Count(); }
    // How much of this type the player is yet to be shown from that occasion.
    int AmountOf(InventoryTypeEnum type, const std::string& occasion) const;
    // The oldest gift that the player hasn't seen; none when he has seen all.
    std::optional<Gift> Oldest() const;

    void Describe(engine::Fields& f);

private:
    engine::List<Gift> m_gifts;
};

}  // namespace account
