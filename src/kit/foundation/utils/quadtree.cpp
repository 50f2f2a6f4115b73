#include "kit/foundation/utils/quadtree.h"

namespace foundation {

using engine::Rect;

namespace {

// Whether the rectangles overlap. It isn't enough that their edges touch.
bool Overlap(const Rect& a, const Rect& b) { return a.max.x > b.min.x && b.max.x > a.min.x && a.max.y > b.min.y && b.max.y > a.min.y; }

float SquaredDistance(const Rect& a, const Rect& b) {
    const glm::vec2 way = a.Centre() - b.Centre();
    return glm::dot(way, way);
}

}  // namespace

void Quadtree::Initialise(Pool& pool, int maxObjects, int maxLevels, int level, const Rect& bounds) {
    m_pool = &pool;
    m_maxObjects = maxObjects;
    m_maxLevels = maxLevels;
    m_level = level;
    m_bounds = bounds;
}

void Quadtree::Insert(IQuadtreeContent& content) {
    if (HasChildren()) {
        Quadtree* child = ChildFor(content.Bounds());
        if (child) {
            child->Insert(content);
        } else {
            content.SetParent(nullptr);
        }
        return;
    }
    m_content.push_back(&content);
    content.SetParent(this);
    if (m_content.Count() <= m_maxObjects || m_level >= m_maxLevels || !SplitChildren()) return;
    for (IQuadtreeContent* held : std::exchange(m_content, {})) Insert(*held);
}

Quadtree* Quadtree::ChildFor(const Rect& bounds) const {
    Quadtree* nearest = nullptr;
    for (Quadtree* child : m_children) {
        if (!Overlap(child->m_bounds, bounds)) continue;
        if (!nearest || SquaredDistance(child->m_bounds, bounds) < SquaredDistance(nearest->m_bounds, bounds)) nearest = child;
    }
    return nearest;
}

// Gives a leaf its four children; false when the pool has too few free nodes, and the leaf stays a leaf.
bool Quadtree::SplitChildren() {
    if (m_pool->NumberFreeItems() < static_cast<int>(m_children.size())) return false;
    const glm::vec2 half = m_bounds.Size() * 0.5f;
    const glm::vec2 corners[] = {half, {0, half.y}, {0, 0}, {half.x, 0}};
    for (std::size_t i = 0; i < m_children.size(); ++i) {
        const glm::vec2 corner = m_bounds.min + corners[i];
        m_children[i] = m_pool->GetItem().Get();
        m_children[i]->Initialise(*m_pool, m_maxObjects, m_maxLevels, m_level + 1, {corner, corner + half});
    }
    return true;
}

engine::Maybe<IQuadtreeContent> Quadtree::FindNearestNeighbour(const Rect& searchArea, const Rect& searcher) const {
    Nearest nearest;
    Search(searchArea, searcher, nearest);
    return nearest.content;
}

void Quadtree::Search(const Rect& searchArea, const Rect& searcher, Nearest& nearest) const {
    if (HasChildren()) {
        for (const Quadtree* child : m_children) {
            if (Overlap(child->m_bounds, searchArea)) child->Search(searchArea, searcher, nearest);
        }
        return;
    }
    for (IQuadtreeContent* content : m_content) {
        const Rect bounds = content->Bounds();
        const float distance = SquaredDistance(searchArea, bounds);
        if (Overlap(bounds, searchArea) && distance < nearest.distance && bounds != searcher) nearest = {content, distance};
    }
}

void Quadtree::Clear() {
    m_content.clear();
    for (Quadtree*& child : m_children) {
        if (child) std::exchange(child, nullptr)->ReturnToPool();
    }
}

void Quadtree::DerivedOnPooledItemReset() {
    Clear();
    m_level = m_maxObjects = m_maxLevels = -1;
}

}  // namespace foundation
