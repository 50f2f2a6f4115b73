#pragma once

#include <cstdint>
#include <optional>

#include "engine/data/value.h"
#include "services/backend/core/responses.h"

namespace inventory {

struct AccumulationDefinition {
    int rate = 0;

    void Describe(engine::Fields& f);
};

// The catalog, as the backend sends it.
struct InventoryDefinitionModel {
    static constexpr const char* k_contentType = "application/vnd.quorvel.inventory.definitions.v1+json";

    struct Definition {
        int initial = 0;
        std::string itemId;
        std::optional<int> minValue, maxValue;
        std::optional<std::string> name;
        bool purchaseProtection = false;
        engine::Value componentView;
        std::optional<AccumulationDefinition> accumulation;

        void Describe(engine::Fields& f);
    };

    std::vector<Definition> items;

    void Describe(engine::Fields& f);
};

// What a player holds. Every accepted upload counts the version up by one.
struct InventoryModel : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.inventory.v1+json";

    struct Item {
        std::string itemId;
        int quantity = 0;
        std::optional<std::uint64_t> accumulationTimerStart;

        void Describe(engine::Fields& f);
        bool operator==(const Item&) const = default;
    };

    int version = 0;
    std::vector<Item> items;

    void Describe(engine::Fields& f);
    bool operator==(const InventoryModel& other) const { return version == other.version && items == other.items; }
};

struct InventoryVersionModel {
    static constexpr const char* k_contentType = "application/vnd.quorvel.inventory.version.v1+json";

    int version = 0;

    void Describe(engine::Fields& f);
};

// An upload, which claims the next version.
struct InventoryRequestModel {
    int version = 0;
    std::vector<InventoryModel::Item> items;

    void Describe(engine::Fields& f);
    bool operator==(const InventoryRequestModel&) const = default;
};

}  // namespace inventory
