#pragma once

#include "app/qa/content/names.h"

namespace qa {

struct Content;

// Checks live events as the game would read them, and what they call by name.
class EventCheck {
public:
    explicit EventCheck(const Content& content);
    ~EventCheck();

    // Checks one event; `name` is that of its folder in events/.
    void Check(const std::string& name, Problems& problems) const;
    // Reports events of one kind that run on the same day: players see only the one that began first.
    void CheckCalendar(Problems& problems) const;

private:
    struct Kinds;
    struct Gifts;

    void CheckParts(const Value& event, Problems& problems) const;
    void CheckCounted(const Words& names, const Words& others, Problems& problems) const;
    void CheckPart(const Value& part, const Gifts& gifts, Problems& problems) const;

    const Content& m_content;
    std::unique_ptr<const Kinds> m_kinds;
};

}  // namespace qa
