/*
 * Decides by filters whether a command may run, either by asking a list of filters in turn or by
 * comparing the command's text.
 */
#include "match3/core/session/command_filter.h"

#include <algorithm>

#include "match3/core/grid/grid_command.h"

namespace match3 {

// Removes one occurrence; an unknown filter is ignored.
void MatchGameSessionCommandFilterList::RemoveFilter(IMatchGameSessionCommandFilter& filter) {
    const auto found = std::find(m_filters.begin(), m_filters.end(), &filter);
    if (found != m_filters.end()) m_filters.erase(found);
}

bool MatchGameSessionCommandFilterList::EvaluateCommand(const IGridCommand& command) const {
    // An empty list allows everything.
    return std::all_of(m_filters.begin(), m_filters.end(), [&command](const auto* filter) { return filter->EvaluateCommand(command); });
}

bool MatchGameSessionCommandStringFilter::EvaluateCommand(const IGridCommand& command) const {
    // An empty list, unlike none, refuses everything.
    return !m_allowedStrings || std::find(m_allowedStrings->begin(), m_allowedStrings->end(), command.ToText()) != m_allowedStrings->end();
}

}  // namespace match3
