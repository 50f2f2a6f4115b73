#include "stand_ins/server/exchange.h"

#include <algorithm>
#include <fmt/core.h>

#include "engine/base/text.h"

namespace stand_ins {

std::optional<std::string> FindHeader(const Headers& headers, std::string_view name) {
    const std::string wanted = engine::ToUpper(name);
    for (const auto& [key, value] : headers) {
        if (engine::ToUpper(key) == wanted) return value;
    }
    return std::nullopt;
}

std::uint64_t Delivery::PieceSize(std::uint64_t atMost) const {
    if (bytesPerSecond <= 0) return atMost;
    return static_cast<std::uint64_t>(std::clamp(bytesPerSecond * PauseSeconds(), 1.0, static_cast<double>(atMost)));
}

Answer Answer::Json(const Value& body, std::string mediaType, int status) {
    return {.status = status, .headers = {{"Content-Type", std::move(mediaType)}}, .body = engine::WriteJson(body)};
}

Answer Answer::Page(std::string html) { return {.headers = {{"Content-Type", "text/html; charset=utf-8"}}, .body = std::move(html)}; }

Answer Answer::Error(int status, std::string detail, int clientCode) {
    const Value error = Object{{"status", status}, {"detail", std::move(detail)}, {"clientCode", clientCode}};
    return Json(Object{{"errors", Array{error}}}, "application/json", status);
}

std::string MediaType(std::string_view name) { return fmt::format("application/vnd.quorvel.{}+json", name); }

Value Link(std::string rel, std::string href) { return Object{{"rel", std::move(rel)}, {"href", std::move(href)}}; }

const Value& Required(const Value& object, std::string_view name) {
    const Value* member = object.Find(name);
    if (!member || member->IsNull()) throw engine::DataError(fmt::format("\"{}\" is required", name));
    return *member;
}

const std::string& RequiredText(const Value& object, std::string_view name) { return Required(object, name).AsText(); }

Value MemberOr(const Value& object, std::string_view name, Value otherwise) {
    const Value* member = object.Find(name);
    return member && !member->IsNull() ? *member : otherwise;
}

}  // namespace stand_ins
