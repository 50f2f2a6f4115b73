/*
 * Turns JSON into saved games and back, and unwraps the entity tag that names a backend version.
 * TryReadPlayerState gets an empty document from the factory and lets its virtual Read fill it, so
 * each document type decides its own form. Single values that don't fit go to a lenient reader and
 * don't stop the read.
 */
#include "services/backend/player_data/player_state.h"

#include <fmt/core.h>

#include "engine/data/members.h"
#include "kit/foundation/records/lenient_reader.h"
#include "services/backend/core/serialisation_utils.h"

namespace backend {

void PlayerState::Describe(engine::Fields& f) { f("internalData", internalData); }

void PlayerState::Read(const engine::Value& json, engine::DataReader& reader) {
    if (!json.IsObject()) throw engine::DataError("A player state is a JSON object");
    engine::ReadMembers(*this, json, reader);
}

engine::Value PlayerState::Write() const { return engine::WriteMembers(*this); }

// The whole object is the dictionary: {"a":"1"} gives Values the key a with the text 1.
// internalData is neither read here nor written by Write.
void TextDictionaryPlayerState::Read(const engine::Value& json, engine::DataReader& reader) {
    if (!json.IsObject()) throw engine::DataError("A player state is a JSON object");
    engine::DataForm<decltype(Values)>::Read(Values, json, reader);
}

engine::Value TextDictionaryPlayerState::Write() const { return engine::DataForm<decltype(Values)>::Write(Values, {}); }

std::shared_ptr<PlayerState> TryReadPlayerState(PlayerStateFactory create, const engine::Value& json) {
    try {
        const std::shared_ptr<PlayerState> state = create();
        foundation::LenientReader reader;
        state->Read(json, reader);
        return state;
    } catch (const engine::DataError&) {
        // A missing copy ends here too, because a JSON null is no object and Read throws.
        // Exceptions of other types pass on to the caller.
        return nullptr;
    }
}

void PlayerStateGetModel::Describe(engine::Fields& f) { f("data", data)("last_modified", last_modified); }

std::string GetRemotePlayerStateResult::ToString() const {
    return fmt::format("data: {} updateAt: {} wasError: {} statusCode: {}", engine::WriteJson(data), updatedAt, wasError, statusCode);
}

std::optional<std::string> EntityTagOf(const HttpHeaders& headers) {
    const auto header = headers.Find("ETag");
    if (!header) return std::nullopt;
    // A server that compresses its answers marks the tag as weak.
    const std::string quoted = header->starts_with("W/") ? header->substr(2) : *header;
    // The tag is read as a JSON string, so W/"abc" ends as abc. A bare abc doesn't parse and is
    // returned unchanged.
    const auto tag = SerialisationUtils::TryDeserialize<std::string>(quoted);
    return tag.HasException() ? quoted : tag.Data;
}

}  // namespace backend
