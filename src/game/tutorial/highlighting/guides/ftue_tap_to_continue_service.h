#pragma once

#include <glm/vec2.hpp>

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/scene/component.h"
#include "game/tutorial/highlighting/highlighting_service.h"
#include "rules/conditions/callbacks/prerequisite_callback_generator.h"

namespace tutorial {

class FTUETapToContinueService;

// The area of the screen that takes the tap.
class FTUETapToContinueMono : public engine::Component {
public:
    void SetService(FTUETapToContinueService& service);
    // Places the area's label, in shares of the area.
    void SetPosition(glm::vec2 position);
    void Present();
    void Dismiss();
    void OnTap();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_label;
    engine::Ref<FTUETapToContinueService> m_service;
};

// Lets the player go on with a tap anywhere, for as long as somebody asks for that.
class FTUETapToContinueService : public IHighlightingService {
public:
    void AddRequest(const void* requester);
    void RemoveRequest(const void* requester);
    // Sets where the label stands, for the requests that follow.
    void SetPosition(glm::vec2 normalizedPosition) { m_position = normalizedPosition; }
    bool Presented() const { return Highlighting() && m_area; }

    void OnTap();
    engine::Listeners<> TappedEvent;
    // Meets the conditions that wait for a tap.
    conditions::TapToContinueCallbackGenerator& CallbackGenerator() { return m_callbackGenerator; }

    void OnCanvasMonoChanged(engine::Maybe<HighlightingCanvasMono> canvas) override;
    bool Highlighting() const override { return !m_requesters.empty(); }

private:
    void Refresh();

    conditions::TapToContinueCallbackGenerator m_callbackGenerator;
    engine::OrderedSet<const void*> m_requesters;
    engine::Ref<FTUETapToContinueMono> m_area;
    glm::vec2 m_position{0.5f};
};

}  // namespace tutorial
