#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "game/tutorial/highlighting/finder/object_finder_system.h"
#include "game/tutorial/highlighting/guides/ftue_pointer_mono.h"

namespace engine {
class FrameTime;
}

namespace tutorial {

enum class FTUEPointerActionEnum { Tap, DoubleTap, Pinch, Swipe };

// Has the hand show one gesture at a time, once its objects can be seen. Losing one of them ends the gesture.
class FTUEPointerService : public IHighlightingService, private IObjectRequestListener {
public:
    enum class PointerState { NoRequest, WaitingForResolve, WaitingForDelay, Presenting, Dismissing };

    FTUEPointerService(ObjectFinderSystem& finder, const engine::FrameTime& time) : m_finder(finder), m_time(time) {}

    // Each request takes the place of the one before. The delay counts from now, in seconds.
    void AddPointerTapObjectRequest(const std::string& request, float delay);
    void AddPointerDoubleTapRequest(const std::string& request, float delay);
    void AddPointerPinchRequest(const std::string& request, TutorialPinchDirection direction, float delay);
    void AddPointerSwipeBetweenObjectsRequest(const std::string& requestA, const std::string& requestB, float delay);
    // Takes the hand away. When there was no request, `onDismissComplete` isn't called.
    void DismissPointer(std::function<void()> onDismissComplete = {});
    void RemoveCurrentRequests();
    // Where the canvas' camera shows a point of the world, in pixels.
    glm::vec2 ConvertToScreenPosition(const glm::vec3& point) const;

    PointerState State() const { return m_state; }

    void Update() override;
    void OnCanvasMonoChanged(engine::Maybe<HighlightingCanvasMono> canvas) override;
    bool Highlighting() const override { return m_state != PointerState::NoRequest; }

private:
    void StartRequest(FTUEPointerActionEnum action, std::initializer_list<std::string_view> requests, float delay);
    void OnObjectBecomesAvailable(ObjectRequest&) override;
    void OnObjectBecomesUnavailable(ObjectRequest&) override { DismissPointer(); }
    void OnDismissed();
    bool IsSeen(const ObjectFinderSystem::RequestPtr& request) const;

    ObjectFinderSystem& m_finder;
    const engine::FrameTime& m_time;
    engine::Maybe<HighlightingCanvasMono> m_canvas;
    engine::Ref<FTUEPointerMono> m_pointer;
    engine::List<ObjectFinderSystem::RequestPtr> m_requests;  // two for a swipe, else one
    FTUEPointerActionEnum m_action{};
    TutorialPinchDirection m_pinchDirection{};
    double m_presentFrom = 0;
    PointerState m_state = PointerState::NoRequest;
    std::function<void()> m_onDismissComplete;
};

}  // namespace tutorial
