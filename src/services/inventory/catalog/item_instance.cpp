/*
 * Holds a player's quantity of an item together with the metadata that its modules need, such as
 * the start of a timer. The rules aren't kept here: each call looks the definition up through the
 * registered ItemManager, and reading or writing a quantity goes through that definition to its
 * modules. These in turn come back to the instance for its raw quantity, metadata and time.
 */
#include "services/inventory/catalog/item_instance.h"

#include "engine/app/device_clock.h"
#include "services/inventory/item_manager.h"

namespace inventory {

namespace {

engine::Maybe<ItemManager> RegisteredItemManager() { return foundation::ServiceManager::Get<ItemManager>(); }

}  // namespace

std::shared_ptr<IModuleMetaData> IModuleMetaData::Create(ModuleMetaDataType type) {
    if (type != ModuleMetaDataType::Accumulation) throw engine::DataError("there is no module metadata " + engine::EnumName(type));
    return std::make_shared<AccumulationMetaData>();
}

engine::DateTime AccumulationMetaData::TimerStart(engine::DateTime now) {
    // A start in the future comes from a clock that was ahead, perhaps another device's. The timer then starts now, or the item
    // wouldn't grow until that time.
    const bool isToCome = TimerStartTimestamp > static_cast<std::uint64_t>(std::max<std::int64_t>(now.ToUnixSeconds(), 0));
    // With now at second 1000, a start of 0 or 1500 becomes 1000, and one of 900 stays.
    if (TimerStartTimestamp == 0 || isToCome) SetTimerStart(now);
    return engine::DateTime::FromUnixSeconds(static_cast<std::int64_t>(TimerStartTimestamp));
}

void AccumulationMetaData::SetTimerStart(engine::DateTime start) {
    // A time before 1970 is negative and would turn into a huge unsigned number, so it is stored
    // as 0, which counts as not set.
    TimerStartTimestamp = static_cast<std::uint64_t>(std::max<std::int64_t>(start.ToUnixSeconds(), 0));
}

void AccumulationMetaData::Describe(engine::Fields& f) { f("TimerStartTimestamp", TimerStartTimestamp); }

// The ID counts tenths of a second since 1970: 12.34 seconds after its start give 123. Without a
// manager it is 0.
ItemInstance::ItemInstance(std::string definitionID, MetaList modulesMeta)
    : ID((Now().ticks - engine::DateTime::k_unixEpochTicks) / (engine::TimeSpan::k_ticksPerSecond / 10)),
      DefinitionID(std::move(definitionID)),
      m_modulesMeta(std::move(modulesMeta)) {}

engine::DateTime ItemInstance::Now() {
    const auto manager = RegisteredItemManager();
    return manager ? manager->Clock().UtcNow() : engine::DateTime::FromUnixSeconds(0);
}

void ItemInstance::Describe(engine::Fields& f) {
    f("Quantity", RawQuantity)("ID", ID)("DefinitionID", DefinitionID);
    f("modulesMeta", m_modulesMeta, TypedListForm<IModuleMetaData, ModuleMetaDataType>::Get());
}

int ItemInstance::Quantity() {
    const auto definition = ItemDefinition();
    return definition ? definition->GetModifiedQuantity(*this) : RawQuantity;
}

void ItemInstance::SetQuantity(int quantity) {
    const auto definition = ItemDefinition();
    // The new value is in place before the modules are told. They get the old one as an argument,
    // because an accumulating item has to know whether it was full before the write.
    const int oldRawQuantity = std::exchange(RawQuantity, quantity);
    if (definition) definition->OnRawQuantitySet(*this, oldRawQuantity);
}

engine::Maybe<const ItemDefinition> ItemInstance::ItemDefinition() const {
    const auto manager = RegisteredItemManager();
    return manager ? manager->FetchDefinition(DefinitionID) : nullptr;
}

std::optional<int> ItemInstance::MaxValue() const {
    const auto definition = ItemDefinition();
    return definition ? definition->MaxValue() : std::nullopt;
}

engine::Maybe<AccumulationMetaData> ItemInstance::AccumulationMeta() {
    const auto definition = ItemDefinition();
    // An accumulating item that has no timer metadata yet gets it here, with a start that isn't
    // set.
    return definition && definition->Accumulation() ? GetModuleMeta<AccumulationMetaData>(true) : nullptr;
}

void ItemInstance::MergeMetaData(const ItemInstance& source, bool fullOverride) {
    // The leading list wins for each kind that both have; the other only fills gaps. Just the
    // pointers are copied, so both items then share the metadata taken from the source.
    const MetaList& leading = fullOverride ? source.m_modulesMeta : m_modulesMeta;
    // Built apart, because m_modulesMeta is still being read, either as the leading list or by the
    // loop.
    MetaList merged = leading;
    for (const auto& meta : fullOverride ? m_modulesMeta : source.m_modulesMeta) {
        if (std::ranges::find(leading, meta->Type(), &IModuleMetaData::Type) == leading.end()) merged.Add(meta);
    }
    m_modulesMeta = std::move(merged);
}

}  // namespace inventory
