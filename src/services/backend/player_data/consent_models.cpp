#include "services/backend/player_data/consent_models.h"

#include <algorithm>
#include <charconv>

#include "kit/foundation/hyphenated_naming_strategy.h"

namespace backend {

namespace {

std::uint64_t LargestTime(const engine::OrderedMap<std::string, std::uint64_t>& times) {
    std::uint64_t largest = 0;
    for (const auto& [category, time] : times) largest = std::max(largest, time);
    return largest;
}

}  // namespace

void ConsentTypeData::Describe(engine::Fields& f) {
    f("ConsentTimestamp", ConsentTimestamp)("ConsentType", ConsentType)("ConsentVersion", ConsentVersion)("SavedOffline", SavedOffline);
}

std::uint64_t ConsentListItem::Time() const {
    std::int64_t time = 0;  // signed, as the saved records can hold no larger number
    const char* end = timestamp.data() + timestamp.size();
    return std::from_chars(timestamp.data(), end, time).ptr == end && time > 0 ? static_cast<std::uint64_t>(time) : 0;
}

void ConsentListItem::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("timestamp", timestamp)("consentVersion", consentVersion)("links", links)("service", service)("consentGiven", consentGiven);
}

engine::Maybe<const ConsentListItem> FindConsent(const std::vector<ConsentListItem>& items, std::string_view service) {
    const auto found = std::ranges::find(items, service, &ConsentListItem::service);
    return found == items.end() ? nullptr : &*found;
}

std::string ConsentsListModel::GetLinkByServiceAndRel(std::string_view service, std::string_view rel) const {
    const auto item = FindConsent(requiredConsents, service);
    return item ? FindHref(item->links, rel) : std::string();
}

void ConsentsListModel::Describe(engine::Fields& f) { f("required-consents", requiredConsents); }

ConsentMergeOperation::ConsentMergeOperation(const ConsentsByCategory& local) {
    for (const auto& [category, data] : local) consents.Set(category, {.Data = data});
}

ConsentsByCategory ConsentMergeOperation::GetData(bool isOffline) const {
    ConsentsByCategory data;
    for (const auto& [category, value] : consents) (data[category] = value.Data).SavedOffline = isOffline;
    return data;
}

MergeType ConsentMergeOperation::GetFinalMergeType() const {
    for (const MergeType type : {MergeType::LocalAndRemoteOutdated, MergeType::RemoteOutdated, MergeType::LocalOutdated}) {
        if (std::ranges::any_of(consents, [&](const auto& entry) { return entry.second.Type == type; })) return type;
    }
    return MergeType::None;
}

bool ConsentMergeOperation::GetFinalAskPlayer() const {
    return std::ranges::any_of(consents, [](const auto& entry) { return entry.second.AskPlayer; });
}

std::uint64_t ConsentMergeOperation::GetLargestLocalTimestamp() const { return LargestTime(localTime); }

std::uint64_t ConsentMergeOperation::GetLargestRemoteTimestamp() const { return LargestTime(remoteTime); }

void GDPRRemovalResponse::Id::Describe(engine::Fields& f) { f("id", id); }

void GDPRRemovalResponse::Describe(engine::Fields& f) { f("data", data); }

}  // namespace backend
