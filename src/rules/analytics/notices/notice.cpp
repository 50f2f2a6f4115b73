#include "rules/analytics/notices/notice.h"

#include <fmt/core.h>

#include "engine/base/text.h"
#include "kit/foundation/utils/text_utils.h"

namespace analytics {

namespace {

constexpr char k_entrySeparator = ';';
constexpr std::string_view k_parameterPrefix = "param_";

std::string SortableText(engine::DateTime date) {
    const auto [year, month, day, hour, minute, second] = date.Calendar();
    return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}Z", year, month, day, hour, minute, second);
}

}  // namespace

bool NoticeFilterOptions::DoesNoticePassFilter(const Notice& notice) const {
    if (notice.Read() && !IncludeRead) return false;
    if (notice.MarkedForDeletion() && !IncludeMarkedForDeletion) return false;
    return Placement.empty() || notice.ShouldShowForPlacement(Placement);
}

std::vector<std::string> INoticeSource::GetNoticeIDs(const NoticeFilterOptions& options) {
    std::vector<std::string> ids;
    for (const auto& notice : GetNotices(options)) ids.push_back(notice->ID);
    return ids;
}

bool INoticeSource::ContainsNotice(const Notice& notice) { return ContainsNoticeID(notice.ID); }

bool Notice::ShouldShowForPlacement(std::string_view placement) const {
    return Placements.empty() || std::find(Placements.begin(), Placements.end(), placement) != Placements.end();
}

void Notice::Mark(bool& mark, bool suppressEvent) {
    if (std::exchange(mark, true) || suppressEvent) return;
    if (INoticeSource* const source = m_source.Get()) source->OnNoticeStatusChanged(*this);
}

void Notice::ApplyParameterString(std::string_view text) {
    for (const auto& [key, value] : foundation::ParamStringUtils::CreateDictionaryFromParamString(text, k_entrySeparator, '=')) {
        if (key == "id") {
            ID = value;
        } else if (key == "type") {
            Type = value;
        } else if (key == "priority") {
            Priority = engine::ParseInt(value).value_or(Priority);
        } else if (key == "placements") {
            Placements = engine::Split(value, ',');
            for (std::string& placement : Placements) placement = std::string(engine::Trim(placement));
            std::erase(Placements, "");
        } else if (key == "title") {
            Title = value;
        } else if (key == "body") {
            Body = value;
        } else if (key == "sender") {
            Sender = value;
        } else if (key == "recipient") {
            Recipient = value;
        } else if (key == "read") {
            m_read = engine::IsSameIgnoringCase(value, "True") || (m_read && !engine::IsSameIgnoringCase(value, "False"));
        } else if (key == "date") {
            Date = engine::DateTime::Parse(value).value_or(Date);
        } else if (key.starts_with(k_parameterPrefix) && key.size() > k_parameterPrefix.size()) {
            Parameters.Set(std::string_view(key).substr(k_parameterPrefix.size()), value);
        }
    }
}

std::string Notice::CreateParameterString() const {
    std::vector<std::string> entries;
    const auto add = [&](std::string key, const std::string& value) {
        if (!value.empty()) entries.push_back(std::move(key) + "=" + value);
    };
    add("id", ID);
    add("type", Type);
    if (Date.ticks != 0) add("date", SortableText(Date));
    add("placements", engine::Join(Placements, ","));
    add("priority", std::to_string(Priority));
    add("recipient", Recipient);
    add("sender", Sender);
    add("title", Title);
    add("body", Body);
    if (m_read) add("read", "True");
    for (const auto& [name, value] : Parameters) add(std::string(k_parameterPrefix) + name, value);
    return engine::Join(entries, std::string_view(&k_entrySeparator, 1));
}

}  // namespace analytics
