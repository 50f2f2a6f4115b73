#pragma once

#include "engine/base/listeners.h"
#include "game/tutorial/highlighting/finder/object_finder_system.h"

namespace engine {
class FrameTime;
}

namespace tutorial {

class UIScreenMask;

// Darkens the screen but for the objects that are asked for. Until one can be seen, all is dark.
class ScreenMaskingService : public IHighlightingService, private IObjectRequestListener {
public:
    enum class MaskState { Off, Auto, On };  // Auto darkens the screen while there is a request

    ScreenMaskingService(ObjectFinderSystem& finder, const engine::FrameTime& time) : m_finder(finder), m_time(time) {}

    // Adds and removes objects that stay bright. The same text twice is one request.
    void AddUnmaskedObjectRequest(const std::string& request);
    void RemoveUnmaskedObjectRequest(const std::string& request);
    void ClearUnmaskedObjectRequests();

    // Raised when all has been dark for so long that the requested objects won't come any more. Whoever asked for them should let
    // the player go on.
    engine::Listeners<> OnNothingFound;

    void SetState(MaskState state);
    // Sets the darkness from the next rebuild on.
    void SetAlpha(float alpha) { m_alpha = alpha; }
    // Sets the darkness at once, until the next rebuild.
    void SetScreenMaskAlpha(float alpha);
    // Whether the holes follow their objects in every frame.
    void SetActiveRefreshEnabled(bool enabled) { m_isActiveRefreshEnabled = enabled; }

    // A second mask is ignored while one is registered.
    void RegisterUIScreenMask(UIScreenMask& mask);
    void DeregisterUIScreenMask(UIScreenMask& mask);

    void Update() override;
    void OnCanvasMonoChanged(engine::Maybe<HighlightingCanvasMono> canvas) override;
    bool Highlighting() const override { return m_state == MaskState::On || (m_state == MaskState::Auto && !m_requests.empty()); }

private:
    void OnObjectBecomesAvailable(ObjectRequest&) override { m_needsRefresh = true; }
    void OnObjectBecomesUnavailable(ObjectRequest& request) override;
    void Rebuild();

    ObjectFinderSystem& m_finder;
    const engine::FrameTime& m_time;
    engine::OrderedMap<std::string, ObjectFinderSystem::RequestPtr> m_requests;
    engine::Ref<UIScreenMask> m_mask;
    MaskState m_state = MaskState::Auto;
    float m_alpha = 0.5f;
    float m_secondsInTheDark = 0;
    bool m_needsRefresh = true;
    bool m_isActiveRefreshEnabled = true;
};

}  // namespace tutorial
