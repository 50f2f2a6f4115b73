/*
 * Darkens the ghost of a shard with a layer, hides it, or destroys its whole scene object;
 * TradePanelView finds this component on each ghost it creates and drives it.
 */
#include "game/world/mischief/trade_shard_ghost_view_mono.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace presentation {

namespace {

const engine::Registered<TradeShardGhostViewMono> s_tradeShardGhostView;

}  // namespace

void TradeShardGhostViewMono::Describe(engine::Fields& f) { f("DarkeningLayer", m_darkeningLayer); }

void TradeShardGhostViewMono::Darken() { m_darkeningLayer->SetActive(true); }

void TradeShardGhostViewMono::Hide() { Object().SetActive(false); }

void TradeShardGhostViewMono::DestroyView() { Object().Destroy(); }

}  // namespace presentation
