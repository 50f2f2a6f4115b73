#pragma once

#include <memory>

#include "engine/data/fields.h"

namespace inventory {

// The data form of modules and their metadata: a list of objects that state their "Type" beside their members.
template <class Base, class Kind>
struct TypedListForm {
    using Entries = engine::List<std::shared_ptr<Base>>;

    static const engine::DataType& Get() { return engine::TypeOf<Entries, TypedListForm>(); }

    static void Read(Entries& target, const engine::Value& from, engine::DataReader& reader) {
        target.clear();
        if (from.IsNull()) return;
        for (const engine::Value& entry : from.AsArray()) {
            const engine::DataReader::Place place(reader, target.size());
            Kind kind{};
            if (const engine::Value* type = entry.Find("Type")) engine::DataForm<Kind>::Read(kind, *type, reader);
            engine::DataForm<Base>::Read(*target.emplace_back(Base::Create(kind)), entry, reader);
        }
    }
    static engine::Value Write(const Entries& source, engine::FieldStyle style) {
        engine::Value::Array entries;
        for (const auto& entry : source) {
            entries.push_back(engine::DataForm<Base>::Write(*entry, style));
            entries.back().Set("Type", engine::EnumName(entry->Type()));
        }
        return entries;
    }
};

// The entries that are a T, in their order.
template <class T, class Base>
engine::List<T*> EntriesOfType(const engine::List<std::shared_ptr<Base>>& entries) {
    engine::List<T*> found;
    for (const auto& entry : entries) {
        if (auto* typed = dynamic_cast<T*>(entry.get())) found.Add(typed);
    }
    return found;
}

}  // namespace inventory
