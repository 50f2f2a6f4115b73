#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/draw/canvas.h"
#include "engine/scene/component.h"
#include "kit/framework/arbitration/arbitrator.h"

namespace hud {

// Where the canvas that dims the board is drawn.
struct DarkeningCanvasModification {
    engine::CanvasSpace RenderMode = engine::CanvasSpace::Camera;
    int SortOrder = 1;

    void Describe(engine::Fields& f);
    friend bool operator==(const DarkeningCanvasModification&, const DarkeningCanvasModification&) = default;
};

// A screen's bid for where the darkening canvas is drawn, as an asset.
class DarkeningCanvasPriorityArbitrationContestant : public engine::Asset,
                                                     public framework::IArbitrationContestant<int, DarkeningCanvasModification> {
public:
    std::string Name() const override { return Asset::Name(); }
    int Bid() const override { return m_bid; }
    DarkeningCanvasModification Value() const override { return m_value; }

    void Describe(engine::Fields& f) override;

private:
    int m_bid = 0;
    DarkeningCanvasModification m_value;
};

// Gives the canvas the setting of the highest bid, at once.
class SharedDarkeningArbitrationController : public framework::SortedListArbitrator<int, DarkeningCanvasModification> {
public:
    explicit SharedDarkeningArbitrationController(engine::Ref<engine::Canvas> canvas) : m_canvas(std::move(canvas)) {}

protected:
    void OnValueChanged(const DarkeningCanvasModification& value) override;

private:
    const engine::Ref<engine::Canvas> m_canvas;
};

// Lets a template's clips and events bid for the darkening canvas. The bids go when this component is switched off.
class SharedDarkeningCanvasPriorityModifier : public engine::Component {
public:
    void AddContestant(std::shared_ptr<DarkeningCanvasPriorityArbitrationContestant> contestant);
    void RemoveContestant(std::shared_ptr<DarkeningCanvasPriorityArbitrationContestant> contestant);

    void Describe(engine::Fields& f) override;

protected:
    void OnDisabled() override;

private:
    engine::List<std::shared_ptr<DarkeningCanvasPriorityArbitrationContestant>> m_activePackages;
};

}  // namespace hud
