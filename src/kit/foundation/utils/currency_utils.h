#pragma once

#include <string>
#include <string_view>

namespace foundation {

class CurrencyUtils {
public:
    // The symbol of an ISO 4217 currency; empty for an unknown one.
    static std::string_view Currencies(std::string_view code);
    // An amount of money, "$50"; the amount alone for an unknown currency.
    static std::string AmountText(std::string_view code, long long amount);
};

}  // namespace foundation
