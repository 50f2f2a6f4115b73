#pragma once

#include <array>
#include <limits>

#include "engine/base/list.h"
#include "engine/scene/rect.h"
#include "kit/foundation/utils/general_pool.h"

namespace foundation {

class Quadtree;

// Something with a place on the map.
class IQuadtreeContent {
public:
    virtual ~IQuadtreeContent() = default;
    // Tells the content which leaf holds it; none when it lies outside the tree.
    virtual void SetParent(Quadtree* parent) = 0;
    virtual engine::Rect Bounds() const = 0;
};

// Finds the nearest of many things on a map. A part of the map that holds too many splits into quarters; their nodes
// come from a pool.
class Quadtree : public GeneralPoolItem {
public:
    using Pool = GeneralPool<Quadtree>;

    // Sets the bounds. A node splits when it holds more than so many, down to the deepest level.
    void Initialise(Pool& pool, int maxObjects, int maxLevels, int level, const engine::Rect& bounds);

    void Insert(IQuadtreeContent& content);

    // Of the contents that overlap the area, the one nearest to its centre. The searcher's own rectangle is left out.
    engine::Maybe<IQuadtreeContent> FindNearestNeighbour(const engine::Rect& searchArea, const engine::Rect& searcher) const;

    const engine::Rect& GetBounds() const { return m_bounds; }
    const engine::List<IQuadtreeContent*>& Content() const { return m_content; }
    bool HasChildren() const { return m_children[0] != nullptr; }

    // Forgets the contents and gives the children back to the pool.
    void Clear();

protected:
    void DerivedOnPooledItemReset() override;

private:
    struct Nearest {
        IQuadtreeContent* content = nullptr;
        float distance = std::numeric_limits<float>::max();
    };

    Quadtree* ChildFor(const engine::Rect& bounds) const;
    bool SplitChildren();
    void Search(const engine::Rect& searchArea, const engine::Rect& searcher, Nearest& nearest) const;

    std::array<Quadtree*, 4> m_children{};  // north-east, north-west, south-west, south-east
    engine::List<IQuadtreeContent*> m_content;
    int m_maxObjects = -1;
    int m_maxLevels = -1;
    int m_level = -1;
    engine::Rect m_bounds;
    Pool* m_pool = nullptr;
};

}  // namespace foundation
