/*
 * Opens a view for each channel that a tester asks for and lets him set how long the service
 * caches shared states. OnStarted gets the service, which the button handlers need, and fills the
 * fields and the list of types. OnOpenChannel turns the chosen type back into its enumerator, asks
 * the cache whether the channel can take it, and hands service, channel and type to a new view.
 */
#include "services/multiplayer/debug/shared_state_debug_ui.h"

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "services/backend/game_manager_service.h"
#include "services/multiplayer/debug/shared_state_channel_view.h"
#include "services/multiplayer/shared_state_service.h"

namespace multiplayer {

static const engine::Registered<SharedStateDebugUi> s_sharedStateDebugUi;

// A channel keeps the type that it was first used with.
static bool IsForOthers(const SharedStateCache& cache, const std::string& channel, SharedStateDataType type) {
    switch (type) {
        case SharedStateDataType::Attack: return cache.RefusesData<SharedStateListEntry<AttackData>>(channel);
        case SharedStateDataType::Defend: return cache.RefusesData<SharedStateListEntry<DefendData>>(channel);
        case SharedStateDataType::Alliance: return cache.RefusesData<SharedStateListEntry<AllianceData>>(channel);
    }
    // A value that is none of the enumerators counts as refused, so no view is opened for it.
    return true;
}

void SharedStateDebugUi::Describe(engine::Fields& f) {
    f("PlayerIdField", m_playerIdField)("ChannelNameField", m_channelNameField)("CacheExpirySeconds", m_cacheExpirySeconds);
    f("TypeDropdown", m_typeDropdown)("GmPageLimit", m_gmPageLimit)("ChannelViewTemplate", m_channelViewTemplate)("Channels", m_channels);
    f("OnOpenChannel", &SharedStateDebugUi::OnOpenChannel)("OnSetExpiry", &SharedStateDebugUi::OnSetExpiry);
}

void SharedStateDebugUi::OnStarted() {
    const backend::GameManagerService& gm = *foundation::ServiceManager::Get<backend::GameManagerService>();
    m_sharedStateService = foundation::ServiceManager::Get<SharedStateService>();
    m_playerIdField->SetText(gm.AuthenticatedAndOnline() ? gm.Id() : "Game Manager not connected.");
    m_gmPageLimit->SetText(fmt::format("GM Page Limit={}", m_sharedStateService->PageLimit()));
    m_cacheExpirySeconds->SetText(std::to_string(m_sharedStateService->CacheExpirySeconds()));
    PopulateTypes();
}

void SharedStateDebugUi::PopulateTypes() {
    m_typeDropdown->ClearOptions();
    // OnOpenChannel casts the option's index straight to the enumeration, so the values must be
    // numbered from 0 without gaps, in the order listed here.
    for (const SharedStateDataType type : engine::EnumValues<SharedStateDataType>())
        m_typeDropdown->AddOption("Type: " + engine::EnumName(type));
}

void SharedStateDebugUi::OnSetExpiry() {
    // Text that is no number is ignored and stays in the field.
    if (const auto seconds = engine::ParseInt(engine::Trim(m_cacheExpirySeconds->Text())))
        m_sharedStateService->SetCacheExpirySeconds(*seconds);
}

void SharedStateDebugUi::OnOpenChannel() {
    const std::string& channel = m_channelNameField->Text();
    const auto type = static_cast<SharedStateDataType>(m_typeDropdown->Value());
    // Asking before a view exists means that a refused channel or an empty name leaves the screen
    // unchanged.
    if (channel.empty() || IsForOthers(m_sharedStateService->GetCache(false), channel, type)) return;
    // The new view goes under m_channels and is configured at once, because it has no service or
    // channel until then.
    Object()
        .GetStage()
        .Create(*m_channelViewTemplate, m_channels.Get())
        .Find<SharedStateChannelView>()
        ->Configure(*m_sharedStateService, channel, type);
}

}  // namespace multiplayer
