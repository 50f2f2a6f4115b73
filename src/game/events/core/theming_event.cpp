#include "game/events/core/theming_event.h"

#include "engine/data/fields.h"

namespace events {

void ThemingEventComponentView::Describe(engine::Fields& f) {
    EventComponent::Describe(f);
    f("data", data);
}

std::string ThemingEventComponentProxy::TryGetAssetKey(const std::string& key) const {
    const auto view = ParentEvent().TryGetFirstComponentByType<ThemingEventComponentView>();
    return view ? view->IdOf(key) : std::string();
}

std::optional<std::string> ThemingEventComponentProxy::TryGetText(const std::string& key) const {
    const std::string textId = TryGetAssetKey(key);
    return textId.empty() ? std::nullopt : std::optional(TextOf(textId));
}

theming::SpritePtr ThemingEvent::TryGetImage(const std::string& key) const {
    const auto proxy = GetComponentProxyByType<ThemingEventComponentProxy>();
    return proxy ? proxy->TryGetImage(key) : nullptr;
}

std::optional<std::string> ThemingEvent::TryGetText(const std::string& key) const {
    const auto proxy = GetComponentProxyByType<ThemingEventComponentProxy>();
    return proxy ? proxy->TryGetText(key) : std::nullopt;
}

void SilentEvent::RegisterStates() {
    using enum EventStateCategory;
    using Ids = DefaultEventStates;
    AddInitialState(Ids::LoadingStateId, Loading, {{Ids::ActiveStateId, [this] { return IsDefaultEventStarted(); }}});
    AddState(Ids::ActiveStateId, Active, {{Ids::EndingStateId, [this] { return IsDefaultEventEnded(); }}});
    AddState(Ids::EndingStateId, Ending, {{Ids::TerminatedStateId, [this] { return IsDefaultEventEnded(); }}});
    AddState(Ids::TerminatedStateId, Terminated, {});
}

}  // namespace events
