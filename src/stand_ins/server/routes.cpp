#include "stand_ins/server/routes.h"

#include "engine/base/text.h"
#include "kit/foundation/codecs/url.h"

namespace stand_ins {

namespace {

std::vector<void (*)(Routes&)>& RouteAreas() {
    static std::vector<void (*)(Routes&)> areas;
    return areas;
}

std::optional<Call::Arguments> Fit(const std::vector<std::string>& pattern, const std::vector<std::string>& segments) {
    if (pattern.size() != segments.size()) return std::nullopt;
    Call::Arguments arguments;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i].starts_with('{') && !segments[i].empty()) {
            arguments[pattern[i].substr(1, pattern[i].size() - 2)] = foundation::PercentDecode(segments[i]);
        } else if (pattern[i] != segments[i]) {
            return std::nullopt;
        }
    }
    return arguments;
}

}  // namespace

RouteArea::RouteArea(void (*describe)(Routes&)) { RouteAreas().push_back(describe); }

const Routes& Routes::All() {
    static const Routes all = [] {
        Routes routes;
        for (const auto describe : RouteAreas()) describe(routes);
        return routes;
    }();
    return all;
}

void Routes::Add(std::string method, std::string_view path, Handler handler) {
    m_routes.push_back({.method = std::move(method), .segments = engine::Split(path, '/'), .handler = handler});
}

void Routes::Socket(std::string_view path, Admit admit, Hear hear) {
    m_routes.push_back({.method = k_socketMethod, .segments = engine::Split(path, '/'), .admit = admit, .hear = hear});
}

void Routes::Switch(std::string name, Value initial, std::string meaning) {
    m_switches[std::move(name)] = {std::move(initial), std::move(meaning)};
}

Routes::Match Routes::Find(std::string_view method, std::string_view path) const {
    const std::vector<std::string> segments = engine::Split(path, '/');
    std::optional<Match> best;
    bool isPathKnown = false;
    for (const Route& route : m_routes) {
        auto arguments = Fit(route.segments, segments);
        if (!arguments) continue;
        isPathKnown = true;
        if (route.method == method && (!best || arguments->size() < best->arguments.size())) best = {&route, std::move(*arguments)};
    }
    if (best) return *best;
    throw isPathKnown ? Refusal(405, "This address takes other methods") : Refusal(404, "There is no such route");
}

}  // namespace stand_ins
