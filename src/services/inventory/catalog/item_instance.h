#pragma once

#include <algorithm>
#include <limits>
#include <optional>

#include "engine/base/date_time.h"
#include "engine/base/numbers.h"
#include "engine/base/ref.h"
#include "services/inventory/catalog/typed_list_form.h"

namespace inventory {

class ItemDefinition;

enum class ModuleMetaDataType { Undefined, Accumulation };

// What a module keeps with each instance.
class IModuleMetaData {
public:
    virtual ~IModuleMetaData() = default;

    // Makes metadata of the "Type" in the data; throws a DataError for any other.
    static std::shared_ptr<IModuleMetaData> Create(ModuleMetaDataType type);

    virtual ModuleMetaDataType Type() const = 0;
    virtual void Describe(engine::Fields& f) = 0;
};

class AccumulationMetaData : public IModuleMetaData {
public:
    explicit AccumulationMetaData(std::uint64_t timerStart = 0) : TimerStartTimestamp(timerStart) {}

    // When the timer started; one that hasn't been set, or would start later, starts now.
    engine::DateTime TimerStart(engine::DateTime now);
    void SetTimerStart(engine::DateTime start);

    ModuleMetaDataType Type() const override { return ModuleMetaDataType::Accumulation; }
    void Describe(engine::Fields& f) override;

    std::uint64_t TimerStartTimestamp;  // Unix seconds; 0 when not set
};

// What the player holds of one kind of item. It finds its definition and the clock through the ItemManager in the static
// registry; without one, or without a definition, it has no rules.
class ItemInstance {
public:
    using MetaList = engine::List<std::shared_ptr<IModuleMetaData>>;

    explicit ItemInstance(std::string definitionID = {}, MetaList modulesMeta = {});

    // The device's time; the start of 1970 without a manager.
    static engine::DateTime Now();

    int RawQuantity = 0;  // the stored quantity, without what the item's modules add
    std::int64_t ID;      // the tenth of a second in which it was made
    std::string DefinitionID;

    // The quantity with what the item's modules add. Reading may start a timer.
    int Quantity();
    void SetQuantity(int quantity);
    void AddQuantity(std::int64_t change) { SetQuantity(engine::Saturated(Quantity() + change)); }

    engine::Maybe<const inventory::ItemDefinition> ItemDefinition() const;
    std::optional<int> MaxValue() const;

    template <class T>
    engine::List<T*> GetModuleMetas() const {
        return EntriesOfType<T>(m_modulesMeta);
    }
    template <class T>
    engine::Maybe<T> GetModuleMeta(bool createIfNotExists) {
        if (createIfNotExists && GetModuleMetas<T>().empty()) m_modulesMeta.Add(std::make_shared<T>());
        const auto metas = GetModuleMetas<T>();
        return metas.empty() ? nullptr : metas.front();
    }
    // The item's timer; none for an item that doesn't accumulate.
    engine::Maybe<AccumulationMetaData> AccumulationMeta();
    // Takes the kinds of metadata that it lacks from the source; with `fullOverride` those that it has too.
    void MergeMetaData(const ItemInstance& source, bool fullOverride);

    void Describe(engine::Fields& f);

private:
    MetaList m_modulesMeta;
};

using ItemInstancePtr = std::shared_ptr<ItemInstance>;

}  // namespace inventory
