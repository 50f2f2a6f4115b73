/*
 * Ties the members of the profile models to their JSON field names for reading and writing. The
 * models pass their names through a HyphenatedNamingStrategy built on the given Fields, except for
 * the answer to a PUT.
 */
#include "services/backend/player_data/player_profile_models.h"

#include "kit/foundation/hyphenated_naming_strategy.h"

namespace backend {

using foundation::HyphenatedNamingStrategy;

void BanModel::Describe(engine::Fields& f) {
    HyphenatedNamingStrategy names(f);
    names("expireAt", expireAt)("id", id)("updatedAt", updatedAt);
}

void PlayerNameChangedModel::Describe(engine::Fields& f) {
    HyphenatedNamingStrategy names(f);
    names("id", id)("updatedAt", updatedAt);
}

void ClanNameChangedModel::Describe(engine::Fields& f) {
    HyphenatedNamingStrategy names(f);
    names("clanId", clanId)("id", id)("updatedAt", updatedAt);
}

void GetPlayerProfileResponse::Describe(engine::Fields& f) {
    HyphenatedNamingStrategy names(f);
    names("data", data)("updated_at", updated_at)("clanId", clanId)("clanName", clanName)("flagged", flagged);
    names("chatBan", chatBan)("customNameBan", customNameBan)("reportBan", reportBan);
    names("playerNameChanged", playerNameChanged)("clanNameChanged", clanNameChanged);
}

// Goes to Fields directly, so the name has to be written here in its hyphenated form.
void PutPlayerProfileResponse::Describe(engine::Fields& f) { f("updated-at", updatedAt); }

}  // namespace backend
