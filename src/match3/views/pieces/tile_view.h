#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "match3/core/basics/base.h"

namespace engine {
class Sprite;
class SpriteRenderer;
}  // namespace engine

namespace match3 {

// In which directions a tile has neighbours that it joins; several together as a sum.
enum class TileableDirection { None = 0, Up = 1, UpRight = 2, Right = 4, DownRight = 8, Down = 16, DownLeft = 32, Left = 64, UpLeft = 128 };

// The picture of a tile that grows together with its neighbours. A component of the tile's view; its module finds it.
class ITileView {
public:
    virtual ~ITileView() = default;
    virtual void Initialise() = 0;
    // Called whenever the neighbours or the health have changed.
    virtual void UpdateConfiguration(int tileableDirectionFlags, int health) = 0;

    // Raised when the tile is seen as generated; its template's clip says when.
    Listeners<> OnTileEntityGenerated;
};

// Shows one of several sprites.
class RandomSprite : public engine::Component {
public:
    void Initialise();
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SpriteRenderer> m_spriteRenderer;
    std::vector<std::shared_ptr<engine::Sprite>> m_options;
};

// Which of its three neighbours a part of a tile joins.
enum class TileSegmentAdjacency {
    None,
    All,
    ConnectUpAndLeft,
    ConnectUpAndUpLeft,
    ConnectUp,
    ConnectLeftAndUpLeft,
    ConnectLeft,
    ConnectUpLeft,
    ConnectUpAndRight,
    ConnectUpAndUpRight,
    ConnectRightAndUpRight,
    ConnectRight,
    ConnectUpRight,
    ConnectDownAndLeft,
    ConnectDownAndDownLeft,
    ConnectDown,
    ConnectLeftAndDownLeft,
    ConnectDownLeft,
    ConnectDownAndRight,
    ConnectDownAndDownRight,
    ConnectRightAndDownRight,
    ConnectDownRight,
};

// One edge or corner of a tile. It shows a sprite for the neighbours that it joins; where several fit, it is always the same one.
class TileSegmentForHP : public engine::Component {
public:
    struct SegmentAdjacency {
        TileSegmentAdjacency rule = TileSegmentAdjacency::None;
        std::vector<std::shared_ptr<engine::Sprite>> segmentSpriteOptions;

        void Describe(engine::Fields& f);
    };

    // Chooses which of several fitting sprites is shown. Call it before the first SetSegment.
    void Initialise();
    void SetSegment(TileSegmentAdjacency kind);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SpriteRenderer> m_spriteRenderer;
    std::vector<SegmentAdjacency> m_adjacency;
    bool m_disableChildrenIfSegmentNotFound = false;
    std::map<TileSegmentAdjacency, std::size_t> m_seeds;
};

// The eight edges and corners of a tile round its centre.
class TileHPView : public engine::Component {
public:
    void Initialise();
    void UpdateConfiguration(int tileableDirectionFlags);

    static TileSegmentAdjacency UpLeftSegment(int flags);
    static TileSegmentAdjacency UpRightSegment(int flags);
    static TileSegmentAdjacency DownLeftSegment(int flags);
    static TileSegmentAdjacency DownRightSegment(int flags);
    static TileSegmentAdjacency EdgeSegment(int flags, TileableDirection joinDirection);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<TileSegmentForHP> m_upLeft, m_up, m_upRight, m_left, m_right, m_downLeft, m_down, m_downRight;
    engine::Ref<RandomSprite> m_centre;
};

// A tile that looks different with each point of health.
class TileView : public engine::Component, public ITileView {
public:
    struct TileHPViews {
        std::vector<engine::Ref<TileHPView>> views;
        void Describe(engine::Fields& f);
    };

    void Initialise() override;
    void UpdateConfiguration(int tileableDirectionFlags, int health) override;
    // The template's clips call this.
    void InvokeOnTileEntityGenerated() { OnTileEntityGenerated.Raise(); }

    void Describe(engine::Fields& f) override;

private:
    std::vector<TileHPViews> m_hpViews;  // the looks by health, beginning with a health of 1
};

// The picture of a tile that keeps the look that its first neighbours gave it.
class SingleTileHPView : public engine::Component, public ITileView {
public:
    void Initialise() override;
    void UpdateConfiguration(int tileableDirectionFlags, int health) override;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<TileHPView> m_hpView;
    bool m_preventUpdateConfiguration = false;
};

// A tile's picture that shows the objects of the first entry whose neighbours are all there.
class AdjacentTileView : public engine::Component, public ITileView {
public:
    struct AdjacencyObject {
        std::vector<TileableDirection> adjacencyRules;
        std::vector<engine::Ref<engine::SceneObject>> adjacencyObjects;

        bool Fits(int tileableDirectionFlags) const;
        void Describe(engine::Fields& f);
    };

    void Initialise() override {}
    void UpdateConfiguration(int tileableDirectionFlags, int health) override;

    void Describe(engine::Fields& f) override;

private:
    std::vector<AdjacencyObject> m_adjacencyObjects;
};

// A component of a view that looks different on every other cell.
class ICheckerboardEffect {
public:
    virtual ~ICheckerboardEffect() = default;
    virtual void SetupCheckerboardEffect(bool isEven) = 0;
};

class CheckerboardEffect : public engine::Component, public ICheckerboardEffect {
public:
    void SetupCheckerboardEffect(bool isEven) override;
    void Describe(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::SceneObject>> m_evenObjects;
    std::vector<engine::Ref<engine::SceneObject>> m_oddObjects;
};

}  // namespace match3
