#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace content {

class ContentCatalogManager;

// One pack that a piece of content needs, and how much, from 0 to 1.
class PackDependency {
public:
    static constexpr float k_defaultPriority = 0;

    std::string Name;

    PackDependency(std::string name, float priority) : Name(std::move(name)) { SetPriority(priority); }

    float Priority() const { return m_priority; }
    void SetPriority(float priority);
    std::string CreateReportString() const;

private:
    float m_priority = k_defaultPriority;
};

// The packs that a piece of content needs, as the catalog knows them at the moment.
class ContentDependency {
public:
    std::string Name;

    ContentDependency(std::string name, std::vector<PackDependency> packs) : Name(std::move(name)), m_packs(std::move(packs)) {}

    int PackCount() const { return static_cast<int>(m_packs.size()); }
    const std::string& GetIndexedPackName(int index) const;
    float GetIndexedPackPriority(int index) const;
    std::string CreateReportString() const;

private:
    std::vector<PackDependency> m_packs;
};

// A wish for content, such as "CORE".
class VirtualPackDependency {
public:
    static constexpr float k_defaultPriority = 0;

    std::string Request;

    explicit VirtualPackDependency(std::string request, float priority = k_defaultPriority) : Request(std::move(request)) {
        SetPriority(priority);
    }

    float Priority() const { return m_priority; }
    void SetPriority(float priority);
    // The packs that match the wish; none while the catalog is not ready.
    std::optional<std::vector<PackDependency>> TryResolve(const ContentCatalogManager& catalog) const;

private:
    float m_priority = k_defaultPriority;
};

class VirtualContentDependency;

struct IDependencyGeneratorParameters {
    virtual ~IDependencyGeneratorParameters() = default;
    virtual const std::string& Name() const = 0;
};

// Somebody who knows what content is needed, and adds the requests for it to a dependency.
class IVirtualDependencyGenerator {
public:
    virtual ~IVirtualDependencyGenerator() = default;
    virtual void AddVirtualDependencyRequests(VirtualContentDependency& dependency, const IDependencyGeneratorParameters* parameters) = 0;
};

// What a screen, a board or the start of the game needs, said in wishes rather than packs.
class VirtualContentDependency {
public:
    using Generator = std::pair<IVirtualDependencyGenerator*, const IDependencyGeneratorParameters*>;

    std::string Name;

    explicit VirtualContentDependency(std::string name) : Name(std::move(name)) {}
    static VirtualContentDependency Create(std::string name, const std::vector<Generator>& generators);

    int RequestCount() const { return static_cast<int>(m_requests.size()); }
    // Adds a wish. False when the same request is in already; it keeps its priority.
    bool AddRequest(VirtualPackDependency request);
    // The packs of all requests; none while the catalog is not ready. A pack that several requests match gets the highest priority.
    std::optional<ContentDependency> TryResolve(const ContentCatalogManager& catalog) const;

private:
    std::vector<VirtualPackDependency> m_requests;
};

}  // namespace content
