/*
 * Keeps a stack of the members and items being read, so that an error can be reported with its
 * place. Place objects push and pop the steps; the innermost one that an exception passes saves
 * the path, which ReportProblem later takes and attaches. The default lookups of assets and
 * objects just fail.
 */
#include "engine/data/reader.h"

#include "engine/base/living.h"
#include "engine/data/described.h"

namespace engine {

void DataReader::Fail(const std::string& problem) { throw DataError(problem); }

void DataReader::ReportProblem(const DataError& error) {
    // Taken even if the error has its own place: a path left behind would keep ~Place from saving
    // that of the next error.
    const std::string at = TakeFailedPlace();
    // a problem that was reported without a throw has no failed place, so it gets the present one
    OnProblem(error.HasPlace() ? error : DataError(at.empty() ? PlaceText() : at, error.what()));
}

DataReader::Place::Place(DataReader& reader, Step step) : m_reader(reader), m_errorsBefore(std::uncaught_exceptions()) {
    reader.m_places.push_back(step);
}

DataReader::Place::~Place() {
    // Comparing counts, not just asking whether an exception is in flight, lets a Place work
    // inside cleanup during another error's unwinding. The text must be made before the pop.
    if (std::uncaught_exceptions() > m_errorsBefore && m_reader.m_failedAt.empty()) m_reader.m_failedAt = m_reader.PlaceText();
    m_reader.m_places.pop_back();
}

std::shared_ptr<Described> DataReader::FindAsset(std::string_view name, bool (*)(const Described&)) {
    Fail("assets are not available here: \"" + std::string(name) + "\"");
}

Living* DataReader::FindObject(std::string_view path, bool (*)(const Living&)) {
    Fail("objects are not available here: \"" + std::string(path) + "\"");
}

std::string DataReader::PlaceText() const {
    std::string text;
    for (const Step& step : m_places) {
        if (step.member.empty()) {
            text += "[" + std::to_string(step.index) + "]";
        } else {
            text.append(text.empty() ? "" : ".").append(step.member);
        }
    }
    return text;
}

}  // namespace engine
