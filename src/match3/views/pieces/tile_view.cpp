/*
 * Builds the picture of a tile from the neighbours it joins, which arrive as a sum of direction
 * bits. A tile view passes the bits to one or more nine-part views, which turn them into a kind
 * for each edge and corner, and each segment looks up a sprite for its kind. Initialise has to run
 * first, as it makes the random choices that later updates reuse. Two simpler components switch
 * whole objects on and off instead, one by neighbours and one by the parity of the cell.
 */
#include "match3/views/pieces/tile_view.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/scene/scene_object.h"

namespace match3 {

using Kind = TileSegmentAdjacency;

static const engine::Registered<RandomSprite> s_randomSprite;
static const engine::Registered<TileSegmentForHP> s_segment;
static const engine::Registered<TileHPView> s_hpView;
static const engine::Registered<TileView> s_tileView;
static const engine::Registered<SingleTileHPView> s_singleView;
static const engine::Registered<AdjacentTileView> s_adjacentView;
static const engine::Registered<CheckerboardEffect> s_checkerboard;

namespace {

constexpr auto k_byName = engine::FieldStyle::ByName;

// Each direction is one bit, so flags of 5 hold Up (1) and Right (4). None has no bit and gives
// false for any flags.
bool Has(int flags, TileableDirection direction) { return (flags & static_cast<int>(direction)) != 0; }

void SetActive(const std::vector<engine::Ref<engine::SceneObject>>& objects, bool isActive) {
    for (const auto& object : objects) {
        if (object) object->SetActive(isActive);
    }
}

// What a corner joins: its vertical side, its horizontal side, and the cell between them. The kinds stand in the order of
// those three as binary digits.
struct Corner {
    TileableDirection vertical, horizontal, diagonal;
    Kind kinds[8];

    // For the upper left corner, flags of 65 (Up 1, Left 64) give 4 + 2 + 0 = 6, ConnectUpAndLeft;
    // flags of 129 (Up 1, UpLeft 128) give 4 + 0 + 1 = 5, ConnectUpAndUpLeft. Bits of other
    // directions don't count.
    Kind Of(int flags) const { return kinds[Has(flags, vertical) * 4 + Has(flags, horizontal) * 2 + Has(flags, diagonal)]; }
};

// The place of each kind in these tables is its meaning, so reordering them would show wrong
// corners. Kinds for one side, such as ConnectUp, serve two corners.
constexpr Corner k_upLeft{TileableDirection::Up,
                          TileableDirection::Left,
                          TileableDirection::UpLeft,
                          {Kind::None, Kind::ConnectUpLeft, Kind::ConnectLeft, Kind::ConnectLeftAndUpLeft, Kind::ConnectUp,
                           Kind::ConnectUpAndUpLeft, Kind::ConnectUpAndLeft, Kind::All}};
constexpr Corner k_upRight{TileableDirection::Up,
                           TileableDirection::Right,
                           TileableDirection::UpRight,
                           {Kind::None, Kind::ConnectUpRight, Kind::ConnectRight, Kind::ConnectRightAndUpRight, Kind::ConnectUp,
                            Kind::ConnectUpAndUpRight, Kind::ConnectUpAndRight, Kind::All}};
constexpr Corner k_downLeft{TileableDirection::Down,
                            TileableDirection::Left,
                            TileableDirection::DownLeft,
                            {Kind::None, Kind::ConnectDownLeft, Kind::ConnectLeft, Kind::ConnectLeftAndDownLeft, Kind::ConnectDown,
                             Kind::ConnectDownAndDownLeft, Kind::ConnectDownAndLeft, Kind::All}};
constexpr Corner k_downRight{TileableDirection::Down,
                             TileableDirection::Right,
                             TileableDirection::DownRight,
                             {Kind::None, Kind::ConnectDownRight, Kind::ConnectRight, Kind::ConnectRightAndDownRight, Kind::ConnectDown,
                              Kind::ConnectDownAndDownRight, Kind::ConnectDownAndRight, Kind::All}};

}  // namespace

void RandomSprite::Describe(engine::Fields& f) { f("SpriteRenderer", m_spriteRenderer)("Options", m_options); }

void RandomSprite::Initialise() {
    // Without options the renderer keeps the sprite it already has.
    if (m_options.empty()) return;
    m_spriteRenderer->SetSprite(GetEngine().Random().Choose(m_options));
}

void TileSegmentForHP::SegmentAdjacency::Describe(engine::Fields& f) {
    f("Rule", rule, k_byName)("SegmentSpriteOptions", segmentSpriteOptions);
}

void TileSegmentForHP::Describe(engine::Fields& f) {
    f("SpriteRenderer", m_spriteRenderer)("Adjacency", m_adjacency);
    f("DisableChildrenIfSegmentNotFound", m_disableChildrenIfSegmentNotFound);
}

void TileSegmentForHP::Initialise() {
    for (const SegmentAdjacency& adjacency : m_adjacency) {
        const int count = static_cast<int>(adjacency.segmentSpriteOptions.size());
        // One index is drawn for each rule and kept, so a segment that leaves a kind and comes
        // back to it shows the same sprite as before.
        m_seeds[adjacency.rule] = static_cast<std::size_t>(GetEngine().Random().Int(count));
    }
}

void TileSegmentForHP::SetSegment(TileSegmentAdjacency kind) {
    const auto found =
        std::find_if(m_adjacency.begin(), m_adjacency.end(), [kind](const SegmentAdjacency& adjacency) { return adjacency.rule == kind; });
    // A kind without an entry, or with an entry that has no sprites, clears the picture. If the
    // flag below is set, the children go off with it and come back on with the next kind that has
    // a sprite.
    const bool isShown = found != m_adjacency.end() && !found->segmentSpriteOptions.empty();
    m_spriteRenderer->SetSprite(isShown ? found->segmentSpriteOptions[m_seeds[kind]] : nullptr);
    if (!m_disableChildrenIfSegmentNotFound) return;
    for (engine::SceneObject* child : Object().Children()) child->SetActive(isShown);
}

void TileHPView::Describe(engine::Fields& f) {
    f("UpLeft", m_upLeft)("Up", m_up)("UpRight", m_upRight)("Left", m_left)("Right", m_right);
    f("DownLeft", m_downLeft)("Down", m_down)("DownRight", m_downRight)("Centre", m_centre);
}

void TileHPView::Initialise() {
    for (const auto* segment : {&m_upLeft, &m_up, &m_upRight, &m_left, &m_right, &m_downLeft, &m_down, &m_downRight}) {
        (*segment)->Initialise();
    }
    // The centre depends on no neighbour: it gets its sprite here, and UpdateConfiguration leaves
    // it alone.
    m_centre->Initialise();
}

// Corners look at three directions, edges at one. Flags of 7 (Up, UpRight, Right) give All for the
// upper, right and upper right segments, ConnectUp for the upper left, ConnectRight for the lower
// right, and None for the other three.
void TileHPView::UpdateConfiguration(int flags) {
    m_upLeft->SetSegment(UpLeftSegment(flags));
    m_up->SetSegment(EdgeSegment(flags, TileableDirection::Up));
    m_upRight->SetSegment(UpRightSegment(flags));
    m_left->SetSegment(EdgeSegment(flags, TileableDirection::Left));
    m_right->SetSegment(EdgeSegment(flags, TileableDirection::Right));
    m_downLeft->SetSegment(DownLeftSegment(flags));
    m_down->SetSegment(EdgeSegment(flags, TileableDirection::Down));
    m_downRight->SetSegment(DownRightSegment(flags));
}

TileSegmentAdjacency TileHPView::UpLeftSegment(int flags) { return k_upLeft.Of(flags); }
TileSegmentAdjacency TileHPView::UpRightSegment(int flags) { return k_upRight.Of(flags); }
TileSegmentAdjacency TileHPView::DownLeftSegment(int flags) { return k_downLeft.Of(flags); }
TileSegmentAdjacency TileHPView::DownRightSegment(int flags) { return k_downRight.Of(flags); }
TileSegmentAdjacency TileHPView::EdgeSegment(int flags, TileableDirection joinDirection) {
    return Has(flags, joinDirection) ? Kind::All : Kind::None;
}

void TileView::TileHPViews::Describe(engine::Fields& f) { f("Views", views); }

void TileView::Describe(engine::Fields& f) {
    f("HpViews", m_hpViews)("InvokeOnTileEntityGenerated", &TileView::InvokeOnTileEntityGenerated);
}

void TileView::Initialise() {
    // Every stage is prepared, not just the present one, so that a change of health finds its
    // sprites already chosen.
    for (const TileHPViews& stage : m_hpViews) {
        for (const auto& view : stage.views) view->Initialise();
    }
}

void TileView::UpdateConfiguration(int tileableDirectionFlags, int health) {
    // Health counts from 1 and the list from 0, so health 1 uses entry 0. With three entries, a
    // health of 0 or 4 changes nothing. Only the views of the given health are updated; showing
    // one stage and hiding another isn't done here.
    if (health < 1 || health > static_cast<int>(m_hpViews.size())) return;
    for (const auto& view : m_hpViews[static_cast<std::size_t>(health - 1)].views) view->UpdateConfiguration(tileableDirectionFlags);
}

void SingleTileHPView::Describe(engine::Fields& f) { f("HpView", m_hpView); }

void SingleTileHPView::Initialise() { m_hpView->Initialise(); }

void SingleTileHPView::UpdateConfiguration(int tileableDirectionFlags, int) {
    // The exchange returns the old value while setting the new one, so just the first call gets
    // through.
    if (!std::exchange(m_preventUpdateConfiguration, true)) m_hpView->UpdateConfiguration(tileableDirectionFlags);
}

void AdjacentTileView::AdjacencyObject::Describe(engine::Fields& f) {
    f("AdjacencyRules", adjacencyRules, k_byName)("AdjacencyObjects", adjacencyObjects);
}

// Further neighbours don't prevent a fit: a rule of Up alone also fits flags of 5. Narrow entries
// therefore have to stand before broad ones. An entry without rules always fits, which makes it a
// fallback when it stands last.
bool AdjacentTileView::AdjacencyObject::Fits(int flags) const {
    return std::all_of(adjacencyRules.begin(), adjacencyRules.end(),
                       [flags](TileableDirection direction) { return Has(flags, direction); });
}

void AdjacentTileView::Describe(engine::Fields& f) { f("AdjacencyObjects", m_adjacencyObjects); }

void AdjacentTileView::UpdateConfiguration(int tileableDirectionFlags, int) {
    // All entries go off before one goes on, because an object may belong to several of them and
    // would otherwise be hidden again. If no entry fits, all stay off.
    for (const AdjacencyObject& entry : m_adjacencyObjects) SetActive(entry.adjacencyObjects, false);
    for (const AdjacencyObject& entry : m_adjacencyObjects) {
        if (entry.Fits(tileableDirectionFlags)) return SetActive(entry.adjacencyObjects, true);
    }
}

void CheckerboardEffect::Describe(engine::Fields& f) { f("EvenObjects", m_evenObjects)("OddObjects", m_oddObjects); }

void CheckerboardEffect::SetupCheckerboardEffect(bool isEven) {
    // Hiding comes first, so an object in both lists ends up shown.
    SetActive(isEven ? m_oddObjects : m_evenObjects, false);
    SetActive(isEven ? m_evenObjects : m_oddObjects, true);
}

}  // namespace match3
