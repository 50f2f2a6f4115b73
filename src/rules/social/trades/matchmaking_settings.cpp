#include "rules/social/trades/matchmaking_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace social {

static const engine::Registered<MatchmakingSettings> s_matchmakingSettings;

void SocialTradeItem::Describe(engine::Fields& f) { f("GiveItemAmount", GiveItemAmount)("TakeItemAmount", TakeItemAmount); }

void MatchmakingSettings::Describe(engine::Fields& f) {
    f("Enabled", Enabled)("GroupId", GroupId)("GroupSize", GroupSize)("OpponentLevelsRange", OpponentLevelsRange);
    f("ChannelSuffix", ChannelSuffix)("Tradables", Tradables)("TradeRatios", TradeRatios);
}

}  // namespace social
