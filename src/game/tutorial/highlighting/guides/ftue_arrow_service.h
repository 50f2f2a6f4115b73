#pragma once

#include "engine/base/date_time.h"
#include "game/tutorial/highlighting/finder/object_finder_system.h"
#include "game/tutorial/highlighting/guides/ftue_arrow_mono.h"

namespace engine {
class IDeviceClock;
}

namespace tutorial {

struct TutorialArrowRequest {
    ObjectFinderSystem::RequestPtr Request;
    glm::vec2 Offset{0};  // in units of the canvas
    TutorialArrowDirection ArrowDirection{};
    engine::DateTime DisplayFrom;
    engine::Rect Rect;  // of the target, in pixels
    engine::Ref<FTUEArrowMono> TutorialArrow;
    bool Resolved = false;  // the target was there when last looked for

    void UpdateRect(const HighlightingCanvasMono& canvas);
};

// Puts arrows beside objects and keeps them there. When an object goes, its request waits for it to come back.
class FTUEArrowService : public IHighlightingService, private IObjectRequestListener {
public:
    using ArrowRequestPtr = std::shared_ptr<TutorialArrowRequest>;

    FTUEArrowService(ObjectFinderSystem& finder, const engine::IDeviceClock& clock) : m_finder(finder), m_clock(clock) {}

    ArrowRequestPtr AddArrowRequest(const std::string& request, glm::vec2 offset, TutorialArrowDirection direction, float startDelay);
    // Takes a request back; false for one that the service doesn't hold.
    bool RemoveArrowRequest(ArrowRequestPtr request);
    // Remove requests: those whose objects are not there; those whose objects are; and all.
    void ClearPendingRequests() { RemoveRequests(/*available*/ false); }
    void DismissCurrentRequests() { RemoveRequests(/*available*/ true); }
    void DismissArrows();

    // Preset arrows stand at fixed places of the world. All are hidden until they are enabled.
    void RegisterPresetArrow(FTUEPresetArrowMono& preset);
    void DeregisterPresetArrow(FTUEPresetArrowMono& preset);
    void SetPresetArrowsDisabled(bool disabled);
    void UpdatePresetArrows();
    void UpdatePresetArrowPosition(FTUEPresetArrowMono& preset);

    void Update() override;
    void OnCanvasMonoChanged(engine::Maybe<HighlightingCanvasMono> canvas) override { m_canvas = canvas; }
    bool Highlighting() const override { return !m_requests.empty(); }

private:
    void OnObjectBecomesAvailable(ObjectRequest& objectRequest) override;
    void OnObjectBecomesUnavailable(ObjectRequest& objectRequest) override;
    void RemoveRequests(bool available);
    FTUEArrowMono* CreateArrow(const std::string& directionName) const;

    ObjectFinderSystem& m_finder;
    const engine::IDeviceClock& m_clock;
    engine::Maybe<HighlightingCanvasMono> m_canvas;
    engine::OrderedMap<ObjectRequest*, ArrowRequestPtr> m_requests;
    engine::OrderedMap<FTUEPresetArrowMono*, engine::Ref<FTUEArrowMono>> m_presetArrows;
    bool m_arePresetArrowsDisabled = true;
};

}  // namespace tutorial
