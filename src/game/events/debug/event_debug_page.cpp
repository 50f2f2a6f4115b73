#include "game/events/debug/event_debug_page.h"

#include "engine/data/fields.h"
#include "engine/scene/scene_object.h"
#include "game/debug/provider_modifiers.h"
#include "services/events/content/built_in_proxies.h"

namespace events {

void EventDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("NoEventRoot", m_noEventRoot)("HasEventRoot", m_hasEventRoot)("ProgressDebug", m_progressDebug);
    f("EventInfoConsole", m_eventInfoConsole);
}

void EventDebugPage::OnCreated() {
    if (m_progressDebug) m_progressDebug->OnQuantityUpdated.Add(this, &EventDebugPage::OnProgressMade);
}

void EventDebugPage::Setup(engine::Ref<Event> event) {
    ShowContent(static_cast<bool>(event));
    if (!event) return;
    SetupCollectableItems(*event);
    m_eventInfoConsole->Setup(*event);
}

void EventDebugPage::Setup(Events events) {
    ShowContent(!events.empty());
    m_eventInfoConsole->Setup(std::move(events));
}

void EventDebugPage::ShowContent(bool hasEvent) {
    m_noEventRoot->SetActive(!hasEvent);
    m_hasEventRoot->SetActive(hasEvent);
    m_eventInfoConsole->Object().SetActive(hasEvent);
}

void EventDebugPage::SetupProgress(engine::Ref<Event> event) {
    m_hasEventRoot->SetActive(static_cast<bool>(event));
    if (!event) return;
    m_eventInfoConsole->SetEvent(*event);
    SetupCollectableItems(*event);
}

void EventDebugPage::SetupCollectableItems(Event& event) {
    const auto items = event.GetComponentProxyByType<ComponentProxyCollectableItems>();
    const bool collects = items && !items->CollectableItemsIds().empty();
    m_progressDebug->Object().SetActive(collects);
    if (!collects) return;
    m_item = items->CollectableItemsIds()[0];
    m_progressDebug->Init(m_item, std::make_unique<debug::DebugEventQuantityProviderModifier>(event, m_item));
}

}  // namespace events
