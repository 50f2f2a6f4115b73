#pragma once

#include <vector>

#include "match3/core/basics/observable.h"

namespace match3 {

enum class ContactTrackerStatusEnum { None, Single, Multiple };
using ObservableContactTrackerStatusEnum = Observable<ContactTrackerStatusEnum>;

// What a change did to the status. Error means that the contact or source was there already, or wasn't there to be removed; it's an
// answer like the others.
enum class ContactTrackerReturnEnum { OK_NoStatusChange, OK_StatusChange, Error };
inline bool Succeeded(ContactTrackerReturnEnum result) { return result != ContactTrackerReturnEnum::Error; }

// Remembers what something touches, and through which sources each contact holds: it lasts until its last source is
// gone. Contacts and sources are told apart by their addresses, so always name them by the same type.
template <class T, class U>
class ContactTracker {
public:
    // How many contacts there are. It is written only when it changes.
    ObservableContactTrackerStatusEnum Status;

    // The contacts in the order in which they were first added.
    const std::vector<T*>& Contacts() const { return m_objects; }

    // The contact when there is exactly one.
    Maybe<T> TryGetSingle() const { return m_objects.size() == 1 ? m_objects.front() : nullptr; }

    ContactTrackerReturnEnum TryAddSource(T& object, U& source) {
        const int index = FindObjectIndex(object);
        if (index >= 0) {
            return m_contactPoints[index].TryAddUnique(&source) ? ContactTrackerReturnEnum::OK_NoStatusChange
                                                                : ContactTrackerReturnEnum::Error;
        }
        m_objects.push_back(&object);
        m_contactPoints.emplace_back().Add(&source);
        return UpdateStatus();
    }

    ContactTrackerReturnEnum TryRemoveSource(T& object, U& source) {
        const int index = FindObjectIndex(object);
        if (index < 0 || !m_contactPoints[index].Remove(&source)) return ContactTrackerReturnEnum::Error;
        return m_contactPoints[index].Any() ? ContactTrackerReturnEnum::OK_NoStatusChange : RemoveAt(index);
    }

    ContactTrackerReturnEnum TryRemoveAllSources(T& object) {
        const int index = FindObjectIndex(object);
        return index < 0 ? ContactTrackerReturnEnum::Error : RemoveAt(index);
    }

    ContactTrackerReturnEnum TryRemoveAll() {
        m_objects.clear();
        m_contactPoints.clear();
        return UpdateStatus();
    }

private:
    int FindObjectIndex(const T& object) const {
        const auto found = std::find(m_objects.begin(), m_objects.end(), &object);
        return found == m_objects.end() ? -1 : static_cast<int>(found - m_objects.begin());
    }

    ContactTrackerReturnEnum RemoveAt(int index) {
        m_objects.erase(m_objects.begin() + index);
        m_contactPoints.erase(m_contactPoints.begin() + index);
        return UpdateStatus();
    }

    ContactTrackerReturnEnum UpdateStatus() {
        const auto status = static_cast<ContactTrackerStatusEnum>(std::min<std::size_t>(m_objects.size(), 2));
        if (Status.IsEqual(status)) return ContactTrackerReturnEnum::OK_NoStatusChange;
        Status.SetValue(status);
        return ContactTrackerReturnEnum::OK_StatusChange;
    }

    std::vector<T*> m_objects;
    std::vector<OneOrMore<U*>> m_contactPoints;  // the sources of each contact
};

}  // namespace match3
