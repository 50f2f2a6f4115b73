#pragma once

#include "engine/base/ordered.h"
#include "engine/scene/component.h"

namespace presentation {
class LayoutGroupCompanionMono;
}

namespace world_ui {

class HierarchySortableMedallionView;

enum class MedallionHudAlignmentEnum { Left, Right, Center, HouseCollectionParent };

// A place for medallions: its object is their parent.
class MedallionHolder : public engine::Component {};

// The reward track's own place, between the columns.
class RewardTrackHolder : public MedallionHolder {};

// Keeps its medallions one below the other, by priority. Where they are too many for its height, all shrink.
class ColumnMedallionHolder : public MedallionHolder, public engine::IUpdated {
public:
    // Sorts a medallion in. Call it when its object has been put below the holder's.
    void AddMedallionToHolder(HierarchySortableMedallionView& view);
    // Call it when a medallion has gone: the column closes up within two frames.
    void SetDirty() { m_dirty = true; }

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    void RemoveDeadMedallions();
    void ShrinkToFit();

    engine::Ref<presentation::LayoutGroupCompanionMono> m_layoutMono;
    engine::List<engine::Ref<HierarchySortableMedallionView>> m_medallionViews;
    bool m_dirty = false;
    bool m_updateLayout = false;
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
    float m_height = 0;
};

}  // namespace world_ui
