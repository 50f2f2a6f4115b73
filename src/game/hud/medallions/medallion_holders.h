#pragma once

#include "engine/base/ordered.h"
#include "engine/scene/component.h"

namespace presentation {
class LayoutGroupCompanionMono;
}

namespace hud {

class HierarchySortableMedallionView;

enum class MedallionHudAlignmentEnum { Left, Right, Center, HouseCollectionParent };

// A place for medallions: its object is their parent.
class MedallionHolder : public engine::Component {
public:
    // Makes room for a medallion. Call it when its object has been put below the holder's.
    virtual void AddMedallionToHolder(HierarchySortableMedallionView&) {}
};

// The reward track's own place, between the columns.
class RewardTrackHolder : public MedallionHolder {};

// Keeps its medallions one below the other, by priority. Where they are too many for its height, all shrink.
class ColumnMedallionHolder : public MedallionHolder, public engine::IUpdated {
public:
    void AddMedallionToHolder(HierarchySortableMedallionView& view) override;
    // Call it when something that isn't sorted in has come or gone. The column lays itself out anew within two frames, as it does by itself
    // when a medallion has gone.
    void SetDirty() { m_dirty = true; }

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    // Forgets medallions that have gone or are about to go. True if there were any.
    bool RemoveDeadMedallions();
    void ShrinkToFit();

    engine::Ref<presentation::LayoutGroupCompanionMono> m_layoutMono;
    engine::List<engine::Ref<HierarchySortableMedallionView>> m_medallionViews;
    bool m_dirty = false;
    bool m_updateLayout = false;  // in the next frame, when removed medallions are no children any more
};

// All places for medallions in the HUD.
class MedallionViewHolderMono : public engine::Component, public engine::IUpdated {
public:
    // The place for an alignment, or the fallback for one that has none.
    MedallionHolder& GetHolder(MedallionHudAlignmentEnum alignment) const;
    // Shows the middle place if it is taken, and lays the area out. Call it after a medallion has come.
    void UpdateLayout();

    // Closes the middle place when its medallion has gone, and lays out anew when the phone has been turned or unfolded.
    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Maybe<engine::SceneObject> Centre() const;

    engine::OrderedMap<MedallionHudAlignmentEnum, engine::Ref<MedallionHolder>> m_holderMap;
    engine::Ref<MedallionHolder> m_fallbackHolder;
    engine::Ref<presentation::LayoutGroupCompanionMono> m_layoutGroupCompanion;
    glm::vec2 m_size{0};
};

}  // namespace hud
