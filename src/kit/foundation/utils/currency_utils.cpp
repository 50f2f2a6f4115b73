#include "kit/foundation/utils/currency_utils.h"

#include <algorithm>
#include <iterator>

namespace foundation {

namespace {

struct Currency {
    std::string_view code;
    std::string_view symbol;
};

// The symbols of currencies by their codes. Those in Arabic script end in a right-to-left mark.
// clang-format off
constexpr Currency k_currencies[] = {
    {"AED", "\u062F.\u0625.\u200F"},
    {"AFN", "\u060B "},
    {"ALL", "Lek"},
    {"AMD", "դր."},
    {"ARS", "$"},
    {"AUD", "$"},
    {"AZN", "man."},
    {"BAM", "KM"},
    {"BDT", "৳"},
    {"BGN", "лв."},
    {"BHD", "\u062F.\u0628.\u200F "},
    {"BND", "$"},
    {"BOB", "$b"},
    {"BRL", "R$"},
    {"BYR", "р."},
    {"BZD", "BZ$"},
    {"CAD", "$"},
    {"CHF", "fr."},
    {"CLP", "$"},
    {"CNY", "¥"},
    {"COP", "$"},
    {"CRC", "₡"},
    {"CSD", "Din."},
    {"CZK", "Kč"},
    {"DKK", "kr."},
    {"DOP", "RD$"},
    {"DZD", "DZD"},
    {"EEK", "kr"},
    {"EGP", "\u062C.\u0645.\u200F "},
    {"ETB", "ETB"},
    {"EUR", "€"},
    {"GBP", "£"},
    {"GEL", "Lari"},
    {"GTQ", "Q"},
    {"HKD", "HK$"},
    {"HNL", "L."},
    {"HRK", "kn"},
    {"HUF", "Ft"},
    {"IDR", "Rp"},
    {"ILS", "₪"},
    {"INR", "रु"},
    {"IQD", "\u062F.\u0639.\u200F "},
    {"IRR", "\u0631\u064A\u0627\u0644 "},
    {"ISK", "kr."},
    {"JMD", "J$"},
    {"JOD", "\u062F.\u0627.\u200F "},
    {"JPY", "¥"},
    {"KES", "S"},
    {"KGS", "сом"},
    {"KHR", "៛"},
    {"KRW", "₩"},
    {"KWD", "\u062F.\u0643.\u200F "},
    {"KZT", "Т"},
    {"LAK", "₭"},
    {"LBP", "\u0644.\u0644.\u200F "},
    {"LKR", "රු."},
    {"LTL", "Lt"},
    {"LVL", "Ls"},
    {"LYD", "\u062F.\u0644.\u200F "},
    {"MAD", "\u062F.\u0645.\u200F "},
    {"MKD", "ден."},
    {"MNT", "₮"},
    {"MOP", "MOP"},
    {"MVR", "ރ."},
    {"MXN", "$"},
    {"MYR", "RM"},
    {"NIO", "N"},
    {"NOK", "kr"},
    {"NPR", "रु"},
    {"NZD", "$"},
    {"OMR", "\u0631.\u0639.\u200F "},
    {"PAB", "B/."},
    {"PEN", "S/."},
    {"PHP", "PhP"},
    {"PKR", "Rs"},
    {"PLN", "zł"},
    {"PYG", "Gs"},
    {"QAR", "\u0631.\u0642.\u200F "},
    {"RON", "lei"},
    {"RSD", "Din."},
    {"RUB", "р."},
    {"RWF", "RWF"},
    {"SAR", "\u0631.\u0633.\u200F "},
    {"SEK", "kr"},
    {"SGD", "$"},
    {"SYP", "\u0644.\u0633.\u200F "},
    {"THB", "฿"},
    {"TJS", "т.р."},
    {"TMT", "m."},
    {"TND", "\u062F.\u062A.\u200F "},
    {"TRY", "TL"},
    {"TTD", "TT$"},
    {"TWD", "NT$"},
    {"UAH", "₴"},
    {"USD", "$"},
    {"UYU", "$U"},
    {"UZS", "so'm"},
    {"VEF", "Bs. F."},
    {"VND", "₫"},
    {"XOF", "XOF"},
    {"YER", "\u0631.\u064A.\u200F "},
    {"ZAR", "R"},
    {"ZWL", "Z$"},
};
// clang-format on

}  // namespace

std::string_view CurrencyUtils::Currencies(std::string_view code) {
    const auto found = std::ranges::lower_bound(k_currencies, code, {}, &Currency::code);
    return found != std::end(k_currencies) && found->code == code ? found->symbol : std::string_view();
}

std::string CurrencyUtils::AmountText(std::string_view code, long long amount) {
    return std::string(Currencies(code)) + std::to_string(amount);
}

}  // namespace foundation
