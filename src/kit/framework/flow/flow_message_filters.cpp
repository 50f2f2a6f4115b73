/*
 * Decides whether a message may pass, by its type, by its text or by a list of other filters. Each
 * filter turns its own answer round when inverted, and chained filters and lists stop asking as
 * soon as the answer is settled.
 */
#include "kit/framework/flow/flow_message_filters.h"

#include <re2/re2.h>

#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/flow_message.h"

namespace framework {

bool ChainableFlowMessageFilter::Filter(const IFlowMessage& message) const {
    // Inversion covers only the filter's own test: an inverted filter that does not match still
    // needs the chained one to agree.
    return Matches(message) != m_invert && (!m_chained || m_chained->Filter(message));
}

bool InputFlowMessageFilter::Matches(const IFlowMessage& message) const { return dynamic_cast<const InputFlowMessage*>(&message); }

// Deriving from RE2 lets the header declare the class without including the library.
class RegexFlowMessageFilter::Expression : public re2::RE2 {
public:
    using RE2::RE2;
};

RegexFlowMessageFilter::RegexFlowMessageFilter(std::string pattern, FlowMessageFilterPtr chain, bool invert)
    : ChainableFlowMessageFilter(std::move(chain), invert) {
    SetPattern(std::move(pattern));
}

// Defined here because unique_ptr needs the complete Expression to delete it.
RegexFlowMessageFilter::~RegexFlowMessageFilter() = default;

void RegexFlowMessageFilter::SetPattern(std::string pattern) {
    // Compiled and checked before any member changes, so a bad pattern throws and leaves the
    // former one in force.
    auto expression = std::make_unique<Expression>(pattern, re2::RE2::Quiet);
    if (!expression->ok()) throw engine::Error("\"" + pattern + "\" is no regular expression: " + expression->error());
    m_pattern = std::move(pattern);
    m_expression = std::move(expression);
}

bool RegexFlowMessageFilter::Matches(const IFlowMessage& message) const {
    // The pattern may match anywhere: "Roll" also accepts "RollAgain" unless it is anchored with ^
    // and $.
    return re2::RE2::PartialMatch(message.AsString(), *m_expression);
}

void FlowMessageFilterList::AddFilter(std::string key, FlowMessageFilterPtr filter, int priority) {
    for (const OrderedFilter& present : m_filters) {
        if (present.key == key) foundation::LogUtils::ErrorLog("Filter with key " + key + " already exists");
    }
    // Finds the place behind equal priorities: with 1, 5, 5 present, a new 5 goes last and a 3
    // goes second.
    const auto place = std::upper_bound(m_filters.begin(), m_filters.end(), priority,
                                        [](int wanted, const OrderedFilter& present) { return wanted < present.priority; });
    m_filters.insert(place, {std::move(key), std::move(filter), priority});
}

void FlowMessageFilterList::RemoveFilter(const std::string& key) {
    std::erase_if(m_filters, [&key](const OrderedFilter& present) { return present.key == key; });
}

bool FlowMessageFilterList::Filter(const IFlowMessage& message) const {
    // The first filter that answers m_invert blocks the message: a refusal in a plain list, a
    // consent in an inverted one. An empty list lets everything pass in both cases.
    return std::none_of(m_filters.begin(), m_filters.end(),
                        [&](const OrderedFilter& present) { return present.filter->Filter(message) == m_invert; });
}

}  // namespace framework
