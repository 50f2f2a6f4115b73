#include "kit/foundation/records/data_store_sync_service.h"

#include <map>

#include "engine/data/members.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/debug.h"

namespace foundation {

namespace {

const auto s_syncDebug = DebugManager::GetDebug<ChronologicalSyncService>();

// The value in the kind that a member of the type reads: numbers and flags turn into texts and back, fractions into the
// nearest whole number.
engine::Value ConvertTo(const std::type_info& type, engine::Value value) {
    if (value.IsArray() || value.IsObject()) throw engine::DataError("no single value");
    if (type == typeid(std::string) || type == typeid(engine::DateTime) || type == typeid(engine::TimeSpan)) {
        return value.IsText() || value.IsNull() ? value : engine::Value(engine::WriteJson(value));
    }
    if (value.IsText()) value = engine::ParseJson(value.AsText());
    if (type == typeid(bool)) return value.IsNumber() ? engine::Value(value.AsNumber() != 0) : value;
    if (value.IsBool()) return value.AsBool() ? 1 : 0;
    const bool isFraction = value.IsNumber() && !value.IsInteger();
    if (!isFraction || type == typeid(double) || type == typeid(float)) return value;
    return engine::ToInt<std::int64_t>(engine::RoundHalfEven(value.AsNumber()));
}

}  // namespace

void ChronologicalSyncService::Synchronise(DataStoreBase& record, const engine::List<DataStorePatch>& localPatches,
                                           const engine::List<DataStorePatch>& remotePatches) {
    // Changes with equal times stay in the order in which they are added here: the local ones come first.
    std::multimap<engine::DateTime, const DataStorePatch*> patches;
    for (const DataStorePatch& patch : localPatches) patches.emplace(patch.PatchTime, &patch);
    for (const DataStorePatch& patch : remotePatches) patches.emplace(patch.PatchTime, &patch);

    engine::DataReader reader;
    for (const auto& [time, patch] : patches) {
        for (const auto& [name, value] : patch->Patches) {
            if (const auto member = engine::FindMember(record, name)) {
                member->type->Read(member->address, ConvertTo(member->type->Type(), value), reader);
            } else {
                s_syncDebug.ErrorFormat("Property {} was not found on type {}.", name, engine::TypeRegistry::NameOf(record));
            }
        }
    }
}

}  // namespace foundation
