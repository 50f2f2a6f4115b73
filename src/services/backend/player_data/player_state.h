#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/ordered.h"
#include "engine/data/described.h"
#include "engine/data/value.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/responses.h"

namespace engine {
class DataReader;
}

namespace backend {

// Base of the document that holds a player's whole saved game.
class PlayerState : public engine::Described {
public:
    engine::OrderedMap<std::string, engine::Value> internalData;  // the providers' parts, by their names

    void Describe(engine::Fields& f) override;
    // Reads the document. Throws when the JSON is no such thing at all; single values that don't fit go to the reader.
    virtual void Read(const engine::Value& json, engine::DataReader& reader);
    virtual engine::Value Write() const;
};

// A saved game that is nothing but texts by their keys. When two of them are merged, neither loses a key.
class TextDictionaryPlayerState : public PlayerState {
public:
    engine::OrderedMap<std::string, std::string> Values;

    void Read(const engine::Value& json, engine::DataReader& reader) override;
    engine::Value Write() const override;
};

// Makes an empty document of the game's type: NewPlayerState<GamePlayerState>.
using PlayerStateFactory = std::shared_ptr<PlayerState> (*)();

template <std::derived_from<PlayerState> T>
std::shared_ptr<PlayerState> NewPlayerState() {
    return std::make_shared<T>();
}

// Reads a saved game; none when the JSON is no such document. What doesn't fit keeps its first value.
std::shared_ptr<PlayerState> TryReadPlayerState(PlayerStateFactory create, const engine::Value& json);

// Somebody who keeps a part of its own in the player state.
class IPlayerStateProvider {
public:
    virtual ~IPlayerStateProvider() = default;

    virtual std::string Name() const = 0;
    // Makes the provider's part empty, as at the beginning.
    virtual void Initialise() = 0;
    virtual engine::Value GetStateData() = 0;
    // Takes in the part; null when what was stored is no JSON object.
    virtual void LoadStateData(const engine::Value& data) = 0;
    virtual void Clear() = 0;
};

// What a comparison of the device's copy with the backend's has found. If askPlayer is set, the player may be asked to
// choose, and his choice sets localOutdated and remoteOutdated.
struct PlayerStateMergeOperation {
    bool localOutdated = false;   // the backend's copy is to replace the device's
    bool remoteOutdated = false;  // the device's copy is to replace the backend's
    bool askPlayer = false;
    std::uint64_t localTime = 0;
    std::uint64_t remoteTime = 0;
    std::shared_ptr<PlayerState> local;  // each copy is null when there is none that can be read
    std::shared_ptr<PlayerState> remote;

    // The backend's copy as it was compared: that is the one that the player chooses, whatever is fetched meanwhile.
    engine::Value remoteData;
    std::string remoteEtag;
};

struct PlayerStateGetModel : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-state.state.v1+json";

    engine::Value data;
    std::string last_modified;

    void Describe(engine::Fields& f);
};

// Somebody's player state at the backend.
struct GetRemotePlayerStateResult : IRemoteState {
    engine::Value data;
    std::string updatedAt;
    std::string etag;
    bool wasError = false;
    int statusCode = 0;

    bool WasNon404Error() const override { return wasError && statusCode != 404; }
    bool IsNullData() const override { return data.IsNull(); }
    std::string ToString() const;
};

// An answer's entity tag, without its quotes.
std::optional<std::string> EntityTagOf(const HttpHeaders& headers);

}  // namespace backend
