#include "services/backend/core/data_store.h"

#include "kit/foundation/codecs/http_date.h"
#include "services/backend/core/serialisation_utils.h"
#include "services/backend/leaderboards/clan_leaderboard_responses.h"
#include "services/backend/player_data/consent_models.h"
#include "services/backend/player_data/player_state.h"
#include "services/inventory/inventory_models.h"

namespace backend {

using foundation::Json;
using inventory::InventoryDefinitionModel;
using inventory::InventoryModel;
using inventory::InventoryVersionModel;

namespace {

template <class Model>
Model WithSelfLink(const engine::Value& body) {
    Model model = Json::Deserialize<Model>(body);
    model.Href = FindHref(Json::Deserialize<ResponseLinks>(body).links, "self");
    return model;
}

template <class Model>
std::shared_ptr<Model> SharedModel(const engine::Value& body) {
    return body.IsNull() ? nullptr : std::make_shared<Model>(Json::Deserialize<Model>(body));
}

}  // namespace

void DataStore::HandleResponse(std::string_view contentType, const engine::Value& body, const HttpHeaders& headers) {
    if (contentType == PlayerStateGetModel::k_contentType) HandlePlayerState(SharedModel<PlayerStateGetModel>(body), headers);
    if (body.IsNull()) return;
    if (contentType == LoginResponseModel::k_contentType) Login = WithSelfLink<LoginResponseModel>(body);
    if (contentType == SessionModel::k_contentType) Session = WithSelfLink<SessionModel>(body);
    if (contentType == PlayerModel::k_contentType) Player = WithSelfLink<PlayerModel>(body);
    if (contentType == ConsentsListModel::k_contentType) ConsentList = SharedModel<ConsentsListModel>(body);
    if (contentType == ClansFlushingLeaderboardModel::k_contentType)
        ClansFlushingLeaderboard = SharedModel<ClansFlushingLeaderboardModel>(body);
    if (contentType == InventoryModel::k_contentType) Inventory = SharedModel<InventoryModel>(body);
    if (contentType == InventoryVersionModel::k_contentType) InventoryVersion = SharedModel<InventoryVersionModel>(body);
    if (contentType == InventoryDefinitionModel::k_contentType) InventoryDefinition = SharedModel<InventoryDefinitionModel>(body);
}

void DataStore::HandlePlayerState(std::shared_ptr<PlayerStateGetModel> state, const HttpHeaders& headers) {
    if (const auto tag = EntityTagOf(headers)) PlayerStateEtag = *tag;
    const std::string date = state ? state->last_modified : headers.Find("LastModified").value_or("");
    PlayerStateUpdatedAt = ParseEpochSeconds(date).value_or(PlayerStateUpdatedAt);
    PlayerState = std::move(state);
}

std::optional<std::uint64_t> ParseEpochSeconds(std::string_view date) {
    auto moment = engine::DateTime::Parse(date);
    if (!moment) moment = foundation::ParseHttpDate(date);
    if (!moment || moment->ToUnixSeconds() < 0) return std::nullopt;
    return moment->ToUnixSeconds();
}

}  // namespace backend
