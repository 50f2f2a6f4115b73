/*
 * Keeps one present model for each settings class and turns JSON into new models. The store starts
 * from the default models; a later one takes its class's place only by a higher priority, until
 * Reset brings the defaults back. Models are replaced by swapping pointers, which copies of the
 * store rely on. Apart from the store, JSON lists can be repaired entry by entry against an
 * earlier JSON, so that one bad entry doesn't cost the whole model.
 */
#include "services/settings/game_settings_data_model_provider.h"

#include <fmt/core.h>

#include "engine/base/log.h"

namespace settings {

static const engine::Value* FindEntry(const engine::Value& json, const EntryList& list, const engine::Value* id) {
    const engine::Value* const entries = json.Find(list.member);
    // An entry without an id matches nothing, not even another one without an id.
    if (!id || !entries || !entries->IsArray()) return nullptr;
    const auto found = std::ranges::find_if(entries->AsArray(), [&](const engine::Value& entry) {
        const engine::Value* const known = list.IdOf(entry);
        return known && *known == *id;
    });
    return found == entries->AsArray().end() ? nullptr : &*found;
}

std::shared_ptr<GameSettingsDataModel> DataModelClass::Deserialise(const engine::Value& json,
                                                                   engine::Maybe<const GameSettingsDataModel> present) const {
    auto model = create();
    // The present model's JSON is read first and the new JSON over it, so members that only the
    // first one states survive. Stated then holds the new JSON alone.
    if (present && !present->Stated.IsNull()) model->Read(present->Stated);
    model->Read(json);
    return model;
}

engine::Value DataModelClass::WithReadableEntries(engine::Value json, const engine::Value& earlier) const {
    const auto canRead = [&](const EntryList& list, const engine::Value& entry) {
        try {
            // Reads a throwaway model whose JSON has just this list with just this entry, so a
            // failure can only come from the entry itself.
            Deserialise(engine::Value::Object{{std::string(list.member), engine::Value::Array{entry}}});
            return true;
        } catch (const engine::DataError& error) {
            engine::WriteLog(engine::LogLevel::Warning, fmt::format("One entry of {} counts for nothing. {}", name, error.what()));
            return false;
        }
    };
    for (const EntryList& list : create()->IndependentEntries()) {
        const engine::Value* const entries = json.Find(list.member);
        if (!entries || !entries->IsArray()) continue;
        const engine::Value* const before = earlier.Find(list.member);
        engine::Value::Array readable;
        bool isOneUnknown = false;
        for (const engine::Value& entry : entries->AsArray()) {
            const engine::Value* const best = canRead(list, entry) ? &entry : FindEntry(earlier, list, list.IdOf(entry));
            if (best) readable.push_back(*best);
            isOneUnknown |= !best;
        }
        // An entry without a readable name may be any of the earlier ones, so all earlier entries that are missing now are kept.
        if (isOneUnknown && before && before->IsArray()) {
            // If the earlier list has A, B and C, and the new one has A and a nameless entry that
            // can't be read, the result is A, B, C. The search needs json's original list, so Set
            // must come after it.
            std::ranges::copy_if(before->AsArray(), std::back_inserter(readable),
                                 [&](const engine::Value& entry) { return !FindEntry(json, list, list.IdOf(entry)); });
        }
        json.Set(list.member, std::move(readable));
    }
    return json;
}

GameSettingsDataModelProvider::GameSettingsDataModelProvider(const DataModelClasses& classes) {
    for (const DataModelClass& modelClass : classes) {
        const auto model = modelClass.create();
        // On a reference to a polymorphic object, typeid gives the class that was really created,
        // which is the key used by the lookups.
        const GameSettingsDataModel& made = *model;
        m_dataModels.TryAdd(typeid(made), {modelClass, model});
    }
}

void GameSettingsDataModelProvider::Reset() {
    for (auto& [type, entry] : m_dataModels) entry.model = entry.modelClass.create();
}

void GameSettingsDataModelProvider::SetDataModel(std::shared_ptr<const GameSettingsDataModel> model) {
    if (!model) return;
    const GameSettingsDataModel& incoming = *model;
    Entry* const entry = m_dataModels.Find(typeid(incoming));
    // An equal priority keeps the present model. Over a default of -1, a model with 0 is taken and
    // another with -1 isn't. A class that the store doesn't know is ignored.
    if (entry && incoming.Priority > entry->model->Priority) entry->model = std::move(model);
}

engine::Maybe<const GameSettingsDataModel> GameSettingsDataModelProvider::TryGetDataModel(const std::type_info& type) const {
    const Entry* const entry = m_dataModels.Find(type);
    // The store owns the model, so the result may dangle once Reset or SetDataModel replaces it.
    return entry ? entry->model.get() : nullptr;
}

engine::Maybe<const GameSettingsDataModelProvider::Entry> GameSettingsDataModelProvider::TryGetEntry(
    std::string_view typeAndVersion) const {
    // The map is keyed by C++ type, so a search by the JSON's type and version has to go through
    // the entries.
    for (const auto& [type, entry] : m_dataModels) {
        if (entry.model->GetTargetTypeAndVersion() == typeAndVersion) return entry;
    }
    return {};
}

}  // namespace settings
