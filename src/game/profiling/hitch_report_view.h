#pragma once

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Label;
}

namespace profiling {

class GameHitchTrackingService;
class HitchTracker;

// Shows what one tracker has to tell.
class HitchTrackerReportViewMono : public engine::Component, public engine::IUpdated {
public:
    void SetTracker(engine::Maybe<const HitchTracker> tracker);
    void Refresh();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> TrackerKey, ReportBody;  // each may be absent
    bool AutoRefresh = false;
    bool ColorReport = false;
    bool MinimalReport = false;
    engine::Ref<const HitchTracker> m_tracker;
};

// The report on the game's hitches, for testers: the whole run, the board and the levels. It stays while scenes change.
class GameHitchTrackerServiceReportViewMono : public engine::Component, public engine::IUpdated {
public:
    engine::Listeners<> OnCloseRequestedEvent;
    void RequestClose();
    void Refresh();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    using Pane = engine::Ref<HitchTrackerReportViewMono>;

    Pane SessionReport, MetaCumulativeReport, MatchCumulativeReport, MetaCurrentReport, MatchCurrentReport;  // each may be absent
    bool AutoRefresh = false;
    bool AutoDestroy = false;  // goes by itself when closed, without waiting for whoever opened it
    engine::Ref<GameHitchTrackingService> m_gameHitchTrackingService;
};

}  // namespace profiling
