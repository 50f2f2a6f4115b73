#pragma once

#include <string>
#include <string_view>

namespace foundation {
class IBufferedDataProvider;
}

namespace account {

// What an account says of one save alone. A version of the game that doesn't know the note carries it on into its own saves, so the note
// names the save that it is about, and counts in no other.
struct SaveNote {
    static constexpr const char* k_belongings = "SavedBelongings";  // the key of the sum over the save's belongings

    static void Set(foundation::IBufferedDataProvider& data, std::string_view key, const std::string& text);
    // The note about this save; empty when there is none.
    static std::string Get(foundation::IBufferedDataProvider& data, std::string_view key);
};

}  // namespace account
