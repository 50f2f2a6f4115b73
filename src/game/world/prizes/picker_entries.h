#pragma once

#include "kit/presentation/card_picker/card_picker_mono.h"
#include "kit/presentation/card_picker/card_picker_view.h"

namespace world {

// Returns the cards in a picker's template, in the form that the picker's view takes.
inline presentation::CardPickerView::EntryList EntriesOfPicker(const presentation::CardPickerMono& picker) {
    presentation::CardPickerView::EntryList entries;
    for (const auto& entry : picker.Entries()) entries.Add(entry.get());
    return entries;
}

}  // namespace world
