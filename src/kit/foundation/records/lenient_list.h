/*
 * Gives lists a way of reading in which a DataError in one item ends only that item. LenientList
 * hands this form to a field's description; Read walks the array and passes failures to LeaveOut.
 * For an optional list, null gives no list, while an empty array gives an empty one.
 */
#pragma once

#include <optional>
#include <string>

#include "engine/base/log.h"
#include "engine/data/data_type.h"

namespace foundation {

// A list of things that don't need each other, as others send them: one that can't be read costs only itself. It is logged and left out.
//     f("scores", scores, foundation::LenientList(scores));
template <class L>
struct LenientListForm : engine::DataForm<L> {
    static void Read(L& target, const engine::Value& from, engine::DataReader& reader) {
        target.clear();
        if (from.IsNull()) return;
        std::size_t index = 0;
        for (const engine::Value& each : from.AsArray()) {
            try {
                // Counts places in the source, not items kept: if the second of three is left out,
                // the third is still reported as index 2.
                const engine::DataReader::Place place(reader, index++);
                typename L::value_type item{};
                engine::DataForm<typename L::value_type>::Read(item, each, reader);
                target.push_back(std::move(item));
            } catch (const engine::DataError& error) {
                LeaveOut(error, reader);
            }
        }
    }

private:
    static void LeaveOut(const engine::DataError& error, engine::DataReader& reader) {
        // Depending on the reader, reporting may itself throw. Catching that here lets the loop go
        // on to the next item.
        try {
            reader.ReportProblem(error);
        } catch (const engine::DataError& told) {
            engine::WriteLog(engine::LogLevel::Warning, std::string("This is left out. ") + told.what());
        }
    }
};

template <class L>
struct LenientListForm<std::optional<L>> : engine::DataForm<std::optional<L>> {
    static void Read(std::optional<L>& target, const engine::Value& from, engine::DataReader& reader) {
        target.reset();
        if (!from.IsNull()) LenientListForm<L>::Read(target.emplace(), from, reader);
    }
};

template <class L>
const engine::DataType& LenientList(const L&) {
    return engine::TypeOf<L, LenientListForm<L>>();
}

}  // namespace foundation
