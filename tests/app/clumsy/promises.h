#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/base/living.h"
#include "game_on_device.h"
#include "rules/account/rewards/inventory_items.h"
#include "rules/events/shard.h"

namespace framework {
class InputFlowMessage;
}

namespace shop {
struct ShopItem;
}

namespace clumsy {

// What every player can rely on, whatever he presses and whatever breaks:
// - What he sees after a start is what was saved last, on this device or, if that is further, at the backend.
// - His progress goes back only when he has chosen so, in a conflict or by signing out.
// - What he has paid for is his exactly once, and as it was offered when he tapped the price.
// - No reward of an event can be claimed twice, and what it has brought has been shown to him, then or at the next start.
// - What others trade with him is taken in by the game that he keeps.
// - Nobody else is given his game, or shown under his name and picture: not even the next one who plays on his phone.
// - All of that holds whenever the battery dies, also between two saves of one frame.
class Promises : public engine::Living {
public:
    // From the device's start on.
    void Follow(const std::string& device, GameOnDevice& game);
    // Some time after a start without trouble.
    void ExpectAllOrdersDelivered(GameOnDevice& game);
    // The game on the device, and with it the only login of that guest.
    void OnGameDeleted(const std::string& guest);
    // When that holds for every device.
    void ExpectNoOrderDeliveredTwice() const;
    // As the servers know them.
    void ExpectEveryPlayerToHaveHisOwn(stand_ins::Database& servers) const;
    // The game on that device was tampered with.
    void ReleaseFrom(const std::string& device);
    // What the backend holds for it was; that comes after the device's own.
    void ReleaseFromBackend(const std::string& device);
    // The device couldn't note what he tapped, so an order that is still to come brings what is on sale by then.
    void ForgetOffers();
    // Of an event that is taken back, the game forgets all some time after its run.
    void ForgetRewardsOf(const std::string& event) { m_withdrawnEvents.insert(event); }

private:
    // What only ever grows.
    struct Progress {
        int level = 0, boards = 0;
        std::set<std::string> received;  // orders, and boosts that were introduced with some as a gift
    };
    struct Saved {
        std::string tag;
        std::map<std::string, int> quantities;
        Progress progress;
        std::pair<engine::DateTime, std::int64_t> moment;
        std::map<std::string, bool> rewards;  // of the events that run: whether each is claimed
    };

    Saved Read(account::GameAccount& account);

    void OnMessage(const framework::InputFlowMessage& message);
    void ExpectNoRewardTwice(const Saved& now) const;
    void ExpectNoHalfSave();
    void OnStartingSave(foundation::IAccount& account);
    void OnAccountLoaded(account::GameAccount& account);
    void OnPurchaseSucceeded(const shop::ShopItem& item);
    void OnTraded(const engine::List<events::Shard>&);

    std::string m_device;
    engine::Ref<stand_ins::StandInStore> m_store;
    engine::Maybe<engine::Engine> m_engine;
    std::set<std::string> m_withdrawnEvents;
    std::set<std::string> m_orders;                         // of both devices
    std::map<std::string, std::set<std::string>> m_offers;  // goods of each pack whose price he has tapped
    std::set<std::string> m_unnotedOffers;                  // the packs of those that a device couldn't note
    std::map<std::string, Saved> m_saved;                   // by device
    std::string m_halfSaved;                                // what two saves of one frame differ in, unless a trade explains it
    std::set<std::string> m_choosers;   // devices on which he has chosen a game that isn't loaded yet, whatever comes in between
    std::set<std::string> m_followers;  // the others, which will take it over
    bool m_hasOtherGame = false;        // since the start, by his choice; the events may still show the former one's rewards
    bool m_hasEverChosen = false;
    std::set<std::string> m_lostGuests;     // whose orders are for whoever plays after a week
    bool m_hasDeleted = false;              // his account, so nothing is promised any more
    int m_deliveries = 0, m_confirmed = 0;  // orders, of both devices
};

}  // namespace clumsy
