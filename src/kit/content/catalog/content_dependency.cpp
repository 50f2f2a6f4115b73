/*
 * Turns requests for content into pack names with priorities. Generators fill a
 * VirtualContentDependency with requests; resolving it asks the catalog for the packs of each
 * request and merges them into one ContentDependency. This needs a ready catalog, and the result
 * is a snapshot that does not follow later changes there.
 */
#include "kit/content/catalog/content_dependency.h"

#include "kit/content/catalog/content_catalog_manager.h"
#include "kit/foundation/log_utils.h"

namespace content {

namespace {

const PackDependency& PackAt(const std::vector<PackDependency>& packs, int index, std::string_view what) {
    if (index < 0 || index >= static_cast<int>(packs.size()))
        foundation::LogUtils::ErrorLog(fmt::format("Invalid pack {} index {}", what, index));
    return packs[static_cast<std::size_t>(index)];
}

}  // namespace

// Out-of-range values are pulled to the nearer end: 1.5 becomes 1 and -0.2 becomes 0.
void PackDependency::SetPriority(float priority) { m_priority = std::clamp(priority, 0.f, 1.f); }

std::string PackDependency::CreateReportString() const { return fmt::format("{}: Priority {}", Name, m_priority); }

const std::string& ContentDependency::GetIndexedPackName(int index) const { return PackAt(m_packs, index, "name").Name; }

float ContentDependency::GetIndexedPackPriority(int index) const { return PackAt(m_packs, index, "priority").Priority(); }

std::string ContentDependency::CreateReportString() const {
    std::string report = Name + " packs:";
    for (const PackDependency& pack : m_packs) {
        // Comparing addresses finds the first element without a counter. front() is reached only
        // inside the loop, so not on an empty list.
        if (&pack != &m_packs.front()) report += ", ";
        report += pack.CreateReportString();
    }
    return report;
}

void VirtualPackDependency::SetPriority(float priority) { m_priority = std::clamp(priority, 0.f, 1.f); }

std::optional<std::vector<PackDependency>> VirtualPackDependency::TryResolve(const ContentCatalogManager& catalog) const {
    if (!catalog.Ready()) return std::nullopt;
    std::vector<PackDependency> packs;
    // The names are a temporary list of this call's own, so they can be moved out.
    for (std::string& name : catalog.GetPackNamesForPackRequest(Request)) packs.emplace_back(std::move(name), m_priority);
    return packs;
}

VirtualContentDependency VirtualContentDependency::Create(std::string name, const std::vector<Generator>& generators) {
    VirtualContentDependency dependency(std::move(name));
    // The order of the generators counts: when two add the same request, AddRequest keeps the
    // first with its priority.
    for (const auto& [generator, parameters] : generators) generator->AddVirtualDependencyRequests(dependency, parameters);
    return dependency;
}

bool VirtualContentDependency::AddRequest(VirtualPackDependency request) {
    // Compares the request text only, so two spellings that match the same packs both stay;
    // TryResolve merges their packs.
    const auto isSame = [&](const VirtualPackDependency& known) { return known.Request == request.Request; };
    if (std::any_of(m_requests.begin(), m_requests.end(), isSame)) return false;
    m_requests.push_back(std::move(request));
    return true;
}

std::optional<ContentDependency> VirtualContentDependency::TryResolve(const ContentCatalogManager& catalog) const {
    if (!catalog.Ready()) return std::nullopt;
    engine::OrderedMap<std::string, float> priorities;
    for (const VirtualPackDependency& request : m_requests) {
        // value() can't fail here, because a request resolves to nothing only while the catalog is
        // not ready, and that was ruled out above.
        const std::vector<PackDependency> matching = request.TryResolve(catalog).value();
        for (const PackDependency& pack : matching) {
            float* const known = priorities.Find(pack.Name);
            // If one request brings a pack in at 0.2 and another at 0.7, it ends at 0.7 in either
            // order.
            if (!known || *known < pack.Priority()) priorities.Set(pack.Name, pack.Priority());
        }
    }
    std::vector<PackDependency> packs;
    for (const auto& [name, priority] : priorities) packs.emplace_back(name, priority);
    return ContentDependency(Name, std::move(packs));
}

}  // namespace content
