#pragma once

#include <functional>
#include <memory>

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "kit/content/catalog/content_dependency.h"

namespace content {

class ContentGatingSystem;
class DependencyPriorityManager;

// A place where the player can be, such as a board or an event's screen. It knows what content entering it takes, and
// where the player can go from there.
class ContentNavigationNode {
public:
    const std::string Name;
    const bool EntryPoint;

    ContentNavigationNode(std::string name, engine::Maybe<ContentNavigationNode> parent, bool entryPoint,
                          engine::Maybe<IVirtualDependencyGenerator> dependencyGenerator)
        : Name(std::move(name)), EntryPoint(entryPoint), m_parent(parent), m_dependencyGenerator(dependencyGenerator) {}

    engine::Maybe<ContentNavigationNode> Parent() const { return m_parent; }
    // The names from the root down, as "Board/Event".
    std::string Path() const;
    std::string GetFullPathForRelativePath(std::string_view relativePath) const;

    // Adds a place below this one, or a way to another; false when it is in already.
    bool AddSubNode(const std::shared_ptr<ContentNavigationNode>& node);
    bool AddRoute(engine::Maybe<ContentNavigationNode> node);
    int SubNodeCount() const { return static_cast<int>(m_subNodes.size()); }
    int RouteCount() const { return static_cast<int>(m_routes.size()); }
    engine::Maybe<ContentNavigationNode> GetIndexedSubNode(int index) const;
    engine::Maybe<ContentNavigationNode> GetIndexedRoute(int index) const;
    engine::Maybe<ContentNavigationNode> GetSubNodeWithName(std::string_view name) const;
    engine::Maybe<ContentNavigationNode> GetRouteWithName(std::string_view name) const;
    bool ValidRouteExists(engine::Maybe<ContentNavigationNode> node) const;

    // The content that entering the place takes, with what all places above need.
    VirtualContentDependency GetEntryDependencies(const IDependencyGeneratorParameters* parameters) const;

private:
    const engine::Maybe<ContentNavigationNode> m_parent;
    std::vector<std::shared_ptr<ContentNavigationNode>> m_subNodes;
    std::vector<engine::Maybe<ContentNavigationNode>> m_routes;
    const engine::Maybe<IVirtualDependencyGenerator> m_dependencyGenerator;
};

class IContentNavigationMapProvider {
public:
    virtual ~IContentNavigationMapProvider() = default;
    virtual ContentNavigationNode& GetRootNode() = 0;
};

struct NavigationUtils {
    static constexpr char k_navigationPathSeparator = '/';
    static constexpr std::string_view k_defaultEntryDependencySuffix = "Entry";

    // Finds a place. With a separator in front the path leads down from the node, otherwise from the root.
    static engine::Maybe<ContentNavigationNode> GetNodeWithPath(engine::Maybe<ContentNavigationNode> node, std::string_view path);
};

// Marks the place of the map where the player is.
class ContentNavigationIterator {
public:
    explicit ContentNavigationIterator(engine::Maybe<ContentNavigationNode> startNode) : m_currentNode(startNode) {}

    engine::Maybe<ContentNavigationNode> CurrentNode() const { return m_currentNode; }
    // The content through which the node was entered; none when it was entered without a gate.
    const std::shared_ptr<const ContentDependency>& EntryDependency() const { return m_entryDependency; }

    void EnterAtNode(ContentNavigationNode& node, std::shared_ptr<const ContentDependency> entryDependency, bool bypassEntry);
    bool MoveToNode(std::string_view nodePath, std::shared_ptr<const ContentDependency> entryDependency, bool bypassRoutes);
    bool MoveToNode(engine::Maybe<ContentNavigationNode> node, std::shared_ptr<const ContentDependency> entryDependency, bool bypassRoutes);
    void MoveToNodeInternal(engine::Maybe<ContentNavigationNode> node, std::shared_ptr<const ContentDependency> entryDependency);

private:
    engine::Maybe<ContentNavigationNode> m_currentNode;
    std::shared_ptr<const ContentDependency> m_entryDependency;
};

// Moves the player from place to place, through a gate that opens when the next place's content is on the device.
class ContentNavigationService : public engine::Living {
public:
    using MoveDelegate = std::function<void(const std::string& nodePath)>;

    // Raised when a move is complete and its own delegate has run.
    engine::Listeners<const std::string&> OnSuccessfulMove;

    struct Move {
        const IDependencyGeneratorParameters* dependencyParameters = nullptr;
        bool bypassRoutes = false;
        bool bypassGating = false;
        MoveDelegate onSuccess;
        MoveDelegate onFailure;
    };

    // A service without a gating system lets the player move on at once.
    ContentNavigationService(IContentNavigationMapProvider& mapProvider, engine::Maybe<ContentGatingSystem> gatingSystem,
                             DependencyPriorityManager& dependencyPriorityManager);

    ContentNavigationNode& RootNode() const { return m_rootNode; }
    engine::Maybe<ContentNavigationNode> CurrentNode() const { return m_iterator.CurrentNode(); }
    std::string CurrentNodePath() const;

    // Moves the player, by a route's name or, past the routes, by a path. False when another move's gate is in the way.
    bool AttemptMoveToNode(std::string_view path, Move move);
    bool AttemptMoveToNode(engine::Maybe<ContentNavigationNode> destinationNode, Move move);

    void OnGatePassed(const std::shared_ptr<const ContentDependency>& entryDependency);
    void OnGateCancelled(const std::shared_ptr<const ContentDependency>& entryDependency);

private:
    struct PendingMove {
        engine::Maybe<ContentNavigationNode> node;
        MoveDelegate onSuccess, onFailure;
    };

    ContentNavigationNode& m_rootNode;
    ContentNavigationIterator m_iterator{nullptr};
    PendingMove m_pendingMove;
    const engine::Maybe<ContentGatingSystem> m_gatingSystem;
    DependencyPriorityManager& m_dependencyPriorityManager;
};

}  // namespace content
