/*
 * Puts the stake into a label that Describe binds by name, so Setup needs that binding first; a
 * quantity of 1 shows too, as "x1".
 */
#include "game/events/event_meta_info_view.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"

namespace events {

static const engine::Registered<EventMetaInfoView> s_eventMetaInfoView;

void EventMetaInfoView::Setup(int quantity) { m_multiplierLabel->SetText("x" + std::to_string(quantity)); }

void EventMetaInfoView::Describe(engine::Fields& f) { f("MultiplierLabel", m_multiplierLabel); }

}  // namespace events
