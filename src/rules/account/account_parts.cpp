#include "rules/account/account_parts.h"

#include <algorithm>
#include <string_view>

namespace account {

std::vector<SavedParts::Kind>& SavedParts::Kinds() {
    static std::vector<Kind> kinds;
    return kinds;
}

void SavedParts::Add(Kind kind) {
    std::vector<Kind>& kinds = Kinds();
    const auto byName = [](const Kind& one) { return std::string_view(one.name); };
    kinds.insert(std::ranges::upper_bound(kinds, byName(kind), {}, byName), kind);
}

SavedParts::SavedParts() {
    for (const Kind& kind : Kinds()) m_parts[kind.type] = kind.make();
}

void SavedParts::ListBelongings(Belongings& belongings) const {
    for (const Kind& kind : Kinds()) kind.listBelongings(m_parts.At(kind.type).get(), belongings);
}

void SavedParts::Describe(engine::Fields& f) {
    for (const Kind& kind : Kinds()) kind.describe(f, kind.name, m_parts.At(kind.type).get());
}

}  // namespace account
