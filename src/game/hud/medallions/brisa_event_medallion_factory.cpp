/*
 * Turns the id of a live event into a medallion object under one of the HUD's holders. The event
 * is matched with the first kind that accepts it, and the kind's looks are tried until one has a
 * template that can be loaded; the template then tells which holder it belongs to. Listeners and
 * the message service hear of the medallion only after its view exists. A failed step gives an
 * empty list, so the caller can simply ask again later.
 */
#include "game/hud/medallions/brisa_event_medallion_factory.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/framework/world_scene_services.h"
#include "game/hud/medallions/timed_medallion.h"
#include "kit/foundation/log_utils.h"
#include "rules/framework/game_message_service.h"
#include "rules/social/game_social_service.h"
#include "services/content/game_content_service.h"

namespace hud {

using foundation::LogUtils;

// Only the folder is in upper case. "MinigameDigEvent" with an empty variant gives
// "EVENTS/MINIGAMEDIGEVENT/MinigameDigEventMedallion.prefab".
std::string BrisaEventMedallionFactory::TemplatePath(const std::string& eventClassName, const std::string& variant) {
    return "EVENTS/" + engine::ToUpper(eventClassName) + "/" + eventClassName + "Medallion" + variant + ".prefab";
}

MedallionViewList BrisaEventMedallionFactory::TryCreateMedallionViews(const std::string& eventId, MedallionViewHolderMono& holders,
                                                                      world::WorldSceneServices& services, const MedallionViews&) {
    const auto event = services.gameBrisaEventService->GetEventById(eventId);
    if (!event || services.gameSocialService->IsSwitchingUser()) return {};
    // The order in which kinds were added matters: IsFor also accepts derived events, so the kind
    // of a derived class must be added before that of its base. If the kind found here declines to
    // show a medallion, later kinds aren't tried.
    const auto kind = std::ranges::find_if(m_kinds, [&](const auto& present) { return present->IsFor(*event); });
    if (kind == m_kinds.end() || !(*kind)->CanShowMedallion(*event)) return {};

    const auto view = TryCreate(**kind, *event, holders, services);
    if (!view) return {};
    const MedallionViewList views{view};
    TryTriggerInteractiveMedallionCreatedEvent(views);
    services.gameMessageService->ReceiveMedallionShownMessage((*kind)->EventClassName());
    return views;
}

std::optional<EventMedallionKind::Look> BrisaEventMedallionFactory::ChooseLook(const EventMedallionKind& kind, const events::IEvent& event,
                                                                               const world::WorldSceneServices& services) {
    const auto looks = kind.LooksOf(event, services);
    for (const EventMedallionKind::Look& look : looks) {
        const std::string path = TemplatePath(kind.EventClassName(), look.variant);
        if (services.gameContentService->CAS().CanLoadResourceAsAsset(path)) return look;
        // A path that was reported before is passed over without a log entry, but the next look
        // still gets its turn.
        if (!m_reportedPaths.Add(path)) continue;
        // Comparing addresses works because the loop refers to the list's own elements. With the
        // looks "V2" and "", a missing V2 template is a warning, as the plain one may still do; if
        // that is missing too, it is an error.
        if (&look == &looks.back()) {
            LogUtils::ErrorLog("[TryCreate] File at " + path + " can't be loaded", true);
        } else {
            LogUtils::WarningLog("[TryCreate] File at " + path + " can't be loaded. Fallback on default path");
        }
    }
    return std::nullopt;
}

std::shared_ptr<EventMedallionView> BrisaEventMedallionFactory::TryCreate(const EventMedallionKind& kind, events::IEvent& event,
                                                                          MedallionViewHolderMono& holders,
                                                                          world::WorldSceneServices& services) {
    const auto look = ChooseLook(kind, event, services);
    if (!look) return {};
    const std::string path = TemplatePath(kind.EventClassName(), look->variant);
    const auto original = services.gameContentService->CAS().LoadAsset<engine::Template>(path);
    // The alignment is read from the template itself, so a template that doesn't fit is turned
    // down before any object is created in the scene.
    const auto originalMono = original && original->Original() ? original->Original()->Find<TimedMedallionMono>() : nullptr;
    MedallionHolder* holder = originalMono ? &holders.GetHolder(originalMono->MedallionHudAlignment()) : nullptr;
    auto* column = dynamic_cast<ColumnMedallionHolder*>(holder);
    // A look that joins the column needs a holder that is a column. One that doesn't join may
    // stand in any holder, the column included.
    if (!holder || (look->joinsColumn && !column)) {
        if (m_reportedPaths.Add(path)) LogUtils::ErrorLog("[TryCreate] " + path + " is no medallion for a holder of this HUD", true);
        return {};
    }

    // Places other than the column have room for one medallion. That of an event that has ended stands there until the next comes.
    if (!column) {
        for (engine::SceneObject* earlier : holder->Object().Children()) earlier->Destroy();
    }
    engine::SceneObject& object = services.stage->Create(*original, &holder->Object());
    auto view = kind.CreateView(*object.Find<TimedMedallionMono>(), event, services);
    if (look->joinsColumn) {
        column->AddMedallionToHolder(*view);
    } else if (column) {
        // The column isn't handed this view to sort, so it is marked dirty by hand, now that the
        // object has come and again when the view is destroyed.
        view->OnDestroyed.Add(column, &ColumnMedallionHolder::SetDirty);
        column->SetDirty();
    }
    return view;
}

}  // namespace hud
