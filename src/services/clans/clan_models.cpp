/*
 * Ties the members of the clan documents to their keys, so that the engine's Fields can go through
 * them. Document and LinkedDocument put such a model, or a list of them, under "data", the latter
 * with "links" beside it. Further methods derive a post from a clan, turn the end of a ban into a
 * time and write profiles and requests as text.
 */
#include "services/clans/clan_models.h"

#include "engine/data/fields.h"

namespace clans {

using engine::Fields;

// Takes the number as Unix seconds, so 86400 gives 2 January 1970, 00:00 UTC. None when the clan
// data holds no end time.
std::optional<engine::DateTime> ClanDataModel::PlayerBanEndTime() const {
    if (!playerBanEndTime) return std::nullopt;
    return engine::DateTime::FromUnixSeconds(static_cast<std::int64_t>(*playerBanEndTime));
}

void ClanDataModel::Describe(Fields& f) {
    f("description", description)("flagged", flagged)("game-code", gameCode)("id", id)("image", image)("language", language);
    f("locale", locale)("max-members", maxMembers)("minimum-level", minimumLevel)("my-clan", myClan)("name", name);
    f("num-members", numMembers)("owner", owner)("player-banned", playerBanned)("player-ban-end-time", playerBanEndTime);
    f("require-approval", requireApproval)("score", score)("type", type)("weekly-helps", weeklyHelps);
}

// The values are given by position, so their order has to match the members of ClanPostModel;
// swapping two of the same type would still compile.
ClanPostModel ClanPostModel::From(const ClanDataModel& clan) {
    return {clan.name, clan.description, clan.language, clan.locale, clan.image, clan.requireApproval, clan.minimumLevel};
}

void ClanPostModel::Describe(Fields& f) {
    f("name", name)("description", description)("language", language)("locale", locale)("image", image);
    f("require-approval", requireApproval)("minimum-level", minimumLevel);
}

void PlayerProfileModel::Describe(Fields& f) { f("data", data)("flagged", flagged); }

// Null data is written as nothing, so a profile without data that isn't flagged gives "data:;
// flagged:False".
std::string PlayerProfileModel::ToString() const {
    return "data:" + (data.IsNull() ? "" : engine::WriteJson(data)) + "; flagged:" + (flagged ? "True" : "False");
}

void ClanAssignmentDataModel::Describe(Fields& f) {
    f("id", id)("clan", clan)("player", player)("is-owner", isOwner)("is-first-clan", isFirstClan)("joined-at", joinedAt);
    f("player-profile", playerProfile)("type", type)("weekly-helps", weeklyHelps);
}

void ClanRequestDataModel::Describe(Fields& f) { f("id", id)("clan", clan)("requester", requester)("type", type); }

void PlayerRequestDataModel::Describe(Fields& f) {
    f("clan", clan)("id", id)("requester", requester)("requester-profile", requesterProfile)("type", type);
}

std::string PlayerRequestDataModel::ToString() const {
    // Without a profile the parentheses in the text stay empty.
    const std::string profile = requesterProfile ? requesterProfile->ToString() : "";
    return "clan:" + clan + "; id:" + id + "; requester:" + requester + "; requesterProfile:(" + profile + "); type:" + type;
}

void GetGiftRequestAttributesModel::Describe(Fields& f) {
    f("clan-id", clanId)("contributor-count", contributorCount)("contributors", contributors)("created-at", createdAt);
    f("gift-data", giftData)("player-id", playerId);
}

void GetGiftRequestDataModel::Describe(Fields& f) { f("attributes", attributes)("id", id)("type", type)("links", links); }

// A posted gift request has underscores in its keys where a received one has hyphens: gift_data
// here, gift-data above.
void PostGiftRequestAttributesModel::Describe(Fields& f) { f("max_contributors", max_contributors)("gift_data", gift_data); }

void PostGiftRequestDataModel::Describe(Fields& f) { f("attributes", attributes); }

void PostGiftRequestModel::Describe(Fields& f) { f("data", data); }

template <class T>
void Document<T>::Describe(Fields& f) {
    f("data", data);
}

template <class T>
void LinkedDocument<T>::Describe(Fields& f) {
    // A member of a base that depends on T is found through this->; the bare name wouldn't be
    // looked up there.
    f("data", this->data)("links", links);
}

// The templates' Describe is defined above and not visible elsewhere, so a new kind of document
// needs its line here, or linking fails.
template struct Document<ClanDataModel>;
template struct Document<std::vector<ClanModel>>;
template struct Document<ClanAssignmentDataModel>;
template struct Document<std::vector<ClanAssignmentDataModel>>;
template struct Document<ClanRequestDataModel>;
template struct Document<std::vector<ClanRequestDataModel>>;
template struct Document<std::vector<PlayerRequestDataModel>>;
template struct LinkedDocument<GetGiftRequestDataModel>;
template struct LinkedDocument<std::vector<GetGiftRequestDataModel>>;

}  // namespace clans
