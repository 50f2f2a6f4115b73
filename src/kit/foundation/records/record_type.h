#pragma once

#include <memory>
#include <string>

#include "engine/data/type_registry.h"
#include "kit/foundation/records/data_store_base.h"

namespace foundation {

// What the files of a record need to know of its class.
struct RecordType {
    std::string name;  // with its namespace; part of the file names
    bool isEncrypted;
    std::shared_ptr<DataStoreBase> (*create)();

    // The one description of the class T.
    template <class T>
    static const RecordType& Of() {
        static_assert(requires { T::k_typeName; }, "A record states the name of its files: a class that is renamed must still find them");
        static const RecordType type{engine::TypeName<T>(), !std::is_base_of_v<UnencryptedDataStoreAttribute, T>,
                                     []() -> std::shared_ptr<DataStoreBase> { return std::make_shared<T>(); }};
        return type;
    }
};

}  // namespace foundation
