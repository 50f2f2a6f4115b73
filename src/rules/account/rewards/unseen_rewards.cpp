#include "rules/account/rewards/unseen_rewards.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "rules/account/account_parts.h"

namespace account {

static const SavedPart<UnseenRewards> s_savedUnseenRewards{"UnseenRewards", k_noBelongings};

void UnseenRewards::Note(const std::string& occasion, const engine::List<inventory::ItemPtr>& items) {
    Gift gift{occasion, items};
    std::erase_if(gift.items, [](const inventory::ItemPtr& item) {
        const inventory::ItemBase* const kind = item.get();
        return !kind || !engine::TypeRegistry::Find(typeid(*kind));
    });
    if (!gift.items.empty()) m_gifts.Add(std::move(gift));
}

bool UnseenRewards::StrikeOut(const std::string& occasion) {
    return std::erase_if(m_gifts, [&](const Gift& gift) { return gift.occasion == occasion; }) > 0;
}

std::optional<UnseenRewards::Gift> UnseenRewards::Oldest() const {
    if (m_gifts.empty()) return std::nullopt;
    Gift oldest = m_gifts.front();
    std::erase(oldest.items, nullptr);  // what only a later version of the game knows
    return oldest;
}

void UnseenRewards::Gift::Describe(engine::Fields& f) { f("Occasion", occasion)("Items", items); }

void UnseenRewards::Describe(engine::Fields& f) { f("Gifts", m_gifts); }

}  // namespace account
