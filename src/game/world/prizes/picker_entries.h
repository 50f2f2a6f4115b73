#pragma once

#include "kit/presentation/card_picker/card_picker_mono.h"
#include "kit/presentation/card_picker/card_picker_view.h"

namespace world {

// The cards that stand in a picker's template, as its view takes them.
inline presentation::CardPickerView::EntryList EntriesOfPicker(const presentation::CardPickerMono& picker) {
    presentation::CardPickerView::EntryList entries;
    for (const auto& entry : picker.Entries()) entries.Add(entry.get());
    return entries;
}

}  // namespace world
