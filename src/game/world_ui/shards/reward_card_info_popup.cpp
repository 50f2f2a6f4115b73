/*
 * Opens a popup about pouches on request and leads from it to a page with more information. The
 * creator turns a matching message into the flow state, whose component makes the view and
 * supplies its HUD preferences. Button messages then reach the state, which handles one itself and
 * leaves the rest to its base.
 */
#include "game/world_ui/shards/reward_card_info_popup.h"

#include <string>

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/base/life.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "kit/framework/flow/flow_view_provider.h"
#include "rules/account/shards/shard_system_service.h"
#include "services/backend/transport/http_request.h"

namespace world_ui {

namespace {

const engine::Registered<FMRewardCardInfoPopup> s_rewardCardInfoPopup;

class FVRewardCardInfoPopup : public world::FVWorldBase {
public:
    explicit FVRewardCardInfoPopup(FMRewardCardInfoPopup& mono) : FVWorldBase(mono), m_preferences(mono.ArbitrationPreferences) {}

protected:
    PreferencesList SharedUIPrefs() const override { return m_preferences; }

private:
    const PreferencesList m_preferences;
};

}  // namespace

void FMRewardCardInfoPopup::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("ArbitrationPreferences", ArbitrationPreferences);
}

std::unique_ptr<framework::FlowView> FMRewardCardInfoPopup::CreateFlowView() { return std::make_unique<FVRewardCardInfoPopup>(*this); }

// Without a configured address, MoreInfo is treated like any other message and goes to the base
// class, so no page is opened.
world::FSWorldBase::ProcessResult FSRewardCardInfoPopup::ProcessMessage(const IFlowMessage& message) {
    const std::string& address = m_services.shardsService->ShardSystemSettingsProvider().GetSettings().MoreInfoURL;
    if (message.AsString() != "MoreInfo" || address.empty()) return Screen::ProcessMessage(message);
    m_services.stage->GetEngine().GetScreen().OpenPage(backend::HttpRequestBuilder::ApplyUrlRewrites(address));
    return ProcessResult::OK_ActionedExclusive;
}

engine::Maybe<framework::FlowState> RewardCardInfoPopupCreator::TryCreateRewardCardInfoPopup(const framework::IFlowMessage& message,
                                                                                             world::WorldSceneServices& services) {
    // An empty result tells the caller that the message was not meant for this popup.
    if (message.AsString() != k_message) return {};
    return services.life->New<FSRewardCardInfoPopup>(services);
}

}  // namespace world_ui
