#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/data/value.h"

namespace engine {

class Described;
class Living;

// Reads values into objects and knows where in the data it stands. As it is, an error ends the reading and members
// that nobody knows are skipped; whoever reads templates and assets derives from it to resolve names and to gather
// every problem.
class DataReader {
    struct Step {
        std::string_view member;  // empty for a list's item
        std::size_t index;
    };

public:
    virtual ~DataReader() = default;

    // Reports a problem by throwing a DataError; the place is added where the member's reading ends.
    [[noreturn]] static void Fail(const std::string& problem);

    // The shared asset of that name. `fits` tells whether one is of the type asked for. Reports what is missing.
    virtual std::shared_ptr<Described> FindAsset(std::string_view name, bool (*fits)(const Described&));
    // The object or component of that path.
    virtual Living* FindObject(std::string_view path, bool (*fits)(const Living&));

    // Called when a member or an item could not be read: by default the error goes on to the caller.
    virtual void OnProblem(const DataError& error) { throw error; }
    // Hands a problem to OnProblem, with the place where the error that is being handled arose.
    void ReportProblem(const DataError& error);
    // Called for each member of the data that the record doesn't have, with its name and the names of those that the record has.
    virtual void OnUnknownMember(std::string_view, const std::vector<std::string_view>&) {}
    // Whether a member that the data lacks under its exact name is looked for in any letter case.
    virtual bool IgnoresCase() const { return false; }

    // Where the reader stands: "Children[2].Width".
    std::string PlaceText() const;

    // Where the error that is being handled arose.
    std::string TakeFailedPlace() { return std::exchange(m_failedAt, {}); }

    // Stands in a member or a list's item for as long as it lives.
    class [[nodiscard]] Place {
    public:
        Place(DataReader& reader, std::string_view member) : Place(reader, Step{member, 0}) {}
        Place(DataReader& reader, std::size_t index) : Place(reader, Step{{}, index}) {}
        Place(const Place&) = delete;
        Place& operator=(const Place&) = delete;
        ~Place();

    private:
        Place(DataReader& reader, Step step);

        DataReader& m_reader;
        int m_errorsBefore;
    };

private:
    std::vector<Step> m_places;
    std::string m_failedAt;
};

}  // namespace engine
