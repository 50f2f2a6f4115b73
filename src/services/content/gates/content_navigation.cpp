/*
 * Finds places in a tree of nodes and moves the player between them. AttemptMoveToNode turns a
 * route's name or a path into a node, stores the move in m_pendingMove and asks the gating system
 * for a gate on the node's entry dependencies. The answer comes back through OnGatePassed, which
 * takes out the pending move and sets the iterator, or through OnGateCancelled, which leaves the
 * iterator alone. Without gating, OnGatePassed runs directly.
 */
#include "services/content/gates/content_navigation.h"

#include "engine/base/text.h"
#include "engine/base/undo.h"
#include "kit/content/downloads/dependency_priority_manager.h"
#include "kit/foundation/log_utils.h"
#include "services/content/gates/content_gating_system.h"

namespace content {

using engine::Maybe;
using foundation::LogUtils;

namespace {

using Node = ContentNavigationNode;

// The two overloads let the templates below serve both the owned sub nodes and the routes, which
// are only referred to.
Maybe<Node> AsMaybe(const std::shared_ptr<Node>& node) { return node.get(); }
Maybe<Node> AsMaybe(Maybe<Node> node) { return node; }

template <class Nodes>
Maybe<Node> NodeAt(const Nodes& nodes, int index) {
    // The sign is checked before the cast, which would turn -1 into a huge index.
    return index >= 0 && index < static_cast<int>(nodes.size()) ? AsMaybe(nodes[static_cast<std::size_t>(index)]) : nullptr;
}

template <class Nodes>
Maybe<Node> Named(const Nodes& nodes, std::string_view name) {
    for (const auto& node : nodes) {
        // Needs no null check, as AddOnce lets no null in. The first match wins when names repeat.
        if (node->Name == name) return AsMaybe(node);
    }
    return nullptr;
}

template <class Nodes, class Added>
bool AddOnce(Nodes& nodes, const Added& node) {
    if (!node || std::find(nodes.begin(), nodes.end(), node) != nodes.end()) return false;
    nodes.push_back(node);
    return true;
}

}  // namespace

std::string ContentNavigationNode::Path() const {
    const std::string parentPath = m_parent ? m_parent->Path() : std::string();
    // A root with an empty name adds no separator: below it "Board" has the path "Board", and its
    // sub node "Event" has "Board/Event".
    return parentPath.empty() ? Name : parentPath + NavigationUtils::k_navigationPathSeparator + Name;
}

std::string ContentNavigationNode::GetFullPathForRelativePath(std::string_view relativePath) const {
    return fmt::format("{}{}{}", Path(), NavigationUtils::k_navigationPathSeparator, relativePath);
}

bool ContentNavigationNode::AddSubNode(const std::shared_ptr<ContentNavigationNode>& node) { return AddOnce(m_subNodes, node); }
bool ContentNavigationNode::AddRoute(Maybe<ContentNavigationNode> node) { return AddOnce(m_routes, node); }
Maybe<Node> ContentNavigationNode::GetIndexedSubNode(int index) const { return NodeAt(m_subNodes, index); }
Maybe<Node> ContentNavigationNode::GetIndexedRoute(int index) const { return NodeAt(m_routes, index); }
Maybe<Node> ContentNavigationNode::GetSubNodeWithName(std::string_view name) const { return Named(m_subNodes, name); }
Maybe<Node> ContentNavigationNode::GetRouteWithName(std::string_view name) const { return Named(m_routes, name); }

bool ContentNavigationNode::ValidRouteExists(Maybe<ContentNavigationNode> node) const {
    // Routes run one way: AddRoute on this node gives the other node no way back.
    return node && std::find(m_routes.begin(), m_routes.end(), node) != m_routes.end();
}

VirtualContentDependency ContentNavigationNode::GetEntryDependencies(const IDependencyGeneratorParameters* parameters) const {
    // Without parameters, a node named "Board" gives the name "Board_Entry".
    VirtualContentDependency dependency(
        fmt::format("{}_{}", Name, parameters ? std::string_view(parameters->Name()) : NavigationUtils::k_defaultEntryDependencySuffix));
    // Starts with the nearest node, as the first one to ask for some content decides its priority.
    for (const ContentNavigationNode* node = this; node; node = node->m_parent.Get()) {
        if (node->m_dependencyGenerator) node->m_dependencyGenerator->AddVirtualDependencyRequests(dependency, parameters);
    }
    return dependency;
}

Maybe<ContentNavigationNode> NavigationUtils::GetNodeWithPath(Maybe<ContentNavigationNode> node, std::string_view path) {
    // An empty path means the start node itself.
    if (!node || path.empty()) return node;
    if (path.starts_with(k_navigationPathSeparator)) {
        path.remove_prefix(1);
    } else {
        while (node->Parent()) node = node->Parent();
    }
    // The search begins among the start node's sub nodes, so "/Event" from "Board" finds
    // "Board/Event", and the root's own name is no part of a path. One missing name makes the
    // whole result null.
    for (const std::string& name : engine::Split(path, k_navigationPathSeparator)) {
        node = node->GetSubNodeWithName(name);
        if (!node) break;
    }
    return node;
}

void ContentNavigationIterator::EnterAtNode(ContentNavigationNode& node, std::shared_ptr<const ContentDependency> entryDependency,
                                            bool bypassEntry) {
    // Unlike MoveToNode, this asks for no route, and it ignores a refused node without telling the
    // caller.
    if (bypassEntry || node.EntryPoint) MoveToNodeInternal(node, std::move(entryDependency));
}

bool ContentNavigationIterator::MoveToNode(std::string_view nodePath, std::shared_ptr<const ContentDependency> entryDependency,
                                           bool bypassRoutes) {
    // The lookup from a null node gives null, so the call below returns false.
    if (!m_currentNode) LogUtils::ErrorLog(fmt::format("Can't move to new node {} from null node", nodePath));
    return MoveToNode(NavigationUtils::GetNodeWithPath(m_currentNode, nodePath), std::move(entryDependency), bypassRoutes);
}

bool ContentNavigationIterator::MoveToNode(Maybe<ContentNavigationNode> node, std::shared_ptr<const ContentDependency> entryDependency,
                                           bool bypassRoutes) {
    if (!node) return false;
    // With no current node there are no routes to follow, so the node must be an entry point.
    const bool isReachable = m_currentNode ? m_currentNode->ValidRouteExists(node) : node->EntryPoint;
    if (!bypassRoutes && !isReachable) return false;
    MoveToNodeInternal(node, std::move(entryDependency));
    return true;
}

void ContentNavigationIterator::MoveToNodeInternal(Maybe<ContentNavigationNode> node,
                                                   std::shared_ptr<const ContentDependency> entryDependency) {
    m_currentNode = node;
    m_entryDependency = std::move(entryDependency);
}

ContentNavigationService::ContentNavigationService(IContentNavigationMapProvider& mapProvider, Maybe<ContentGatingSystem> gatingSystem,
                                                   DependencyPriorityManager& dependencyPriorityManager)
    : m_rootNode(mapProvider.GetRootNode()), m_gatingSystem(gatingSystem), m_dependencyPriorityManager(dependencyPriorityManager) {}

std::string ContentNavigationService::CurrentNodePath() const { return CurrentNode() ? CurrentNode()->Path() : std::string(); }

bool ContentNavigationService::AttemptMoveToNode(std::string_view path, Move move) {
    const auto from = CurrentNode();
    Maybe<ContentNavigationNode> destination;
    if (move.bypassRoutes) {
        // Before the first move, paths start at the root.
        destination = NavigationUtils::GetNodeWithPath(from ? from : m_rootNode, path);
    } else if (from) {
        // Here the text is matched with the name of a route's target, not with its path. Without a
        // current node there are no routes, so a first move by text needs bypassRoutes.
        destination = from->GetRouteWithName(path);
    }
    if (!destination)
        LogUtils::ErrorLog(fmt::format("Can't move to node at {} because it couldn't be found or a route doesn't exist", path));
    // A null destination is refused there, and onFailure is not called.
    return AttemptMoveToNode(destination, std::move(move));
}

bool ContentNavigationService::AttemptMoveToNode(Maybe<ContentNavigationNode> destinationNode, Move move) {
    if (!destinationNode) return false;
    // Keeps the move that is under way, to restore it if the new one is refused.
    PendingMove before = std::exchange(m_pendingMove, {destinationNode, std::move(move.onSuccess), std::move(move.onFailure)});
    if (move.bypassGating || !m_gatingSystem) {
        OnGatePassed(nullptr);
        return true;
    }

    engine::Undo restore([&] { m_pendingMove = std::move(before); });
    ContentGatingSystem::GateDelegate cancelled;
    // Stays empty without onFailure, which makes CanCancelActiveGate false for this gate.
    if (m_pendingMove.onFailure) cancelled = [this](const auto& dependency) { OnGateCancelled(dependency); };
    const bool isAccepted = m_gatingSystem->TryOpenGate(
        destinationNode->Path(), destinationNode->GetEntryDependencies(move.dependencyParameters),
        [this](const auto& dependency) { OnGatePassed(dependency); }, std::move(cancelled));
    if (isAccepted) restore.Dismiss();
    // True means that the gate was accepted: the move may be complete already or may still be
    // waiting.
    return isAccepted;
}

void ContentNavigationService::OnGatePassed(const std::shared_ptr<const ContentDependency>& entryDependency) {
    // Must come before the iterator moves, as that replaces the entry dependency of the place
    // being left.
    if (m_iterator.EntryDependency()) m_dependencyPriorityManager.RemoveDependency(m_iterator.EntryDependency());
    // The pending move is taken out first, as its delegate may start the next one.
    const PendingMove move = std::exchange(m_pendingMove, {});
    m_iterator.MoveToNodeInternal(move.node, entryDependency);
    // Kept as text, so that the event names this move even if onSuccess has already led to
    // another.
    const std::string path = move.node->Path();
    if (move.onSuccess) move.onSuccess(path);
    OnSuccessfulMove(path);
}

void ContentNavigationService::OnGateCancelled(const std::shared_ptr<const ContentDependency>&) {
    const PendingMove move = std::exchange(m_pendingMove, {});
    if (move.onFailure) move.onFailure(move.node->Path());
}

}  // namespace content
