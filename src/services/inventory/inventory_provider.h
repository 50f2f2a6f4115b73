#pragma once

#include <exception>

#include "engine/base/task.h"
#include "services/inventory/catalog/inventory_state.h"
#include "services/inventory/catalog/item_definition.h"

namespace inventory {

class InventoryTamperedException : public engine::Error {
public:
    explicit InventoryTamperedException(bool isRecoverable, std::exception_ptr innerException = {})
        : Error(isRecoverable ? "Inventory Tampering detected" : "Critical Inventory Tampering detected"),
          IsRecoverable(isRecoverable),
          InnerException(std::move(innerException)) {}

    bool IsRecoverable;
    std::exception_ptr InnerException;
};

}  // namespace inventory
