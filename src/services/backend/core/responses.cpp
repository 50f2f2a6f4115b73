#include "services/backend/core/responses.h"

#include <algorithm>

#include "engine/data/fields.h"
#include "services/backend/core/serialisation_utils.h"

namespace backend {

namespace {

struct ErrorResponseMessage {
    std::vector<BaseResponseWithErrors::Error> errors;

    void Describe(engine::Fields& f) { f("errors", errors); }
};

}  // namespace

void GenericLink::Describe(engine::Fields& f) { f("rel", rel, engine::FieldStyle::Required)("href", href, engine::FieldStyle::Required); }

std::string FindHref(const std::vector<GenericLink>& links, std::string_view rel) {
    const auto found = std::ranges::find(links, rel, &GenericLink::rel);
    return found == links.end() ? std::string() : found->href;
}

void ResponseLinks::Describe(engine::Fields& f) { f("links", links); }

void BaseResponseWithErrors::Error::Describe(engine::Fields& f) { f("clientCode", clientCode)("detail", detail)("status", status); }

void BaseResponseWithErrors::ConvertToError(const std::string& errorMessage) {
    Errors = SerialisationUtils::TryDeserialize<ErrorResponseMessage>(errorMessage).Data.errors;
}

}  // namespace backend
