/*
 * Holds the containers of a player's values and treats them alike through one list, so that a
 * single loop merges their changes before Describe hands them to the writer.
 */
#include "kit/foundation/account/base_data.h"

#include "engine/data/fields.h"

namespace foundation {

// PrepareForSave reaches only what is listed here; a container left out would be written without
// its latest changes.
BaseData::BaseData() : Containers{&m_ints, &m_floats, &m_strings, &m_bools, &m_dates, &m_durations, &m_tags} {}

void BaseData::PrepareForSave() {
    for (IBufferedContainer* container : Containers) container->PrepareForSave();
}

void BaseData::Describe(engine::Fields& f) {
    f("Ints", m_ints)("Floats", m_floats)("Strings", m_strings)("Bools", m_bools)("Dates", m_dates)("Durations", m_durations)("Tags",
                                                                                                                              m_tags);
}

}  // namespace foundation
