#include "kit/debug/alphabetical_order.h"

#include <memory>
#include <unicode/coll.h>

namespace debug {

bool AlphabeticalOrder::operator()(const std::string& a, const std::string& b) const {
    UErrorCode status = U_ZERO_ERROR;
    static const std::unique_ptr<icu::Collator> s_collator(icu::Collator::createInstance(icu::Locale::getRoot(), status));
    const UCollationResult order = s_collator ? s_collator->compareUTF8(a, b, status) : UCOL_EQUAL;
    return order == UCOL_EQUAL ? a < b : order == UCOL_LESS;
}

}  // namespace debug
