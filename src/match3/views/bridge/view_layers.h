#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/base/ordered.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

// A band of depths in which views of one kind stand, a slot for each drawing order. Orders beyond the capacity reach into
// the next band.
class FloatBandwidthViewLayer : public IViewLayer {
public:
    FloatBandwidthViewLayer(float start, float slotSize, int capacity) : m_start(start), m_slotSize(slotSize), m_capacity(capacity) {}

    float BandwidthStart() const { return m_start; }
    float SlotSize() const { return m_slotSize; }
    int SlotCapacity() const { return m_capacity; }
    float BandwidthSize() const { return static_cast<float>(m_capacity) * m_slotSize; }
    float BandwidthEnd() const { return m_start + BandwidthSize(); }

    float GetValueForOrderIndex(int index) const override { return m_start + m_slotSize * static_cast<float>(index); }

private:
    float m_start;
    float m_slotSize;
    int m_capacity;
};

// The layers of a match by name.
class ViewLayerProvider : public IViewLayerProvider {
public:
    // Adds a layer; the first one of a name stays.
    bool TryAddLayer(std::string name, FloatBandwidthViewLayer layer);
    // Ends the adding: no more layers are taken.
    void Seal() { m_sealed = true; }

    // The layer of that name; for an unknown name the first layer, so that the view is seen.
    Maybe<IViewLayer> GetLayer(std::string_view name) override;

private:
    engine::OrderedMap<std::string, std::unique_ptr<FloatBandwidthViewLayer>> m_layers;
    bool m_sealed = false;
};

struct ViewLayerSpecification {
    std::string layer;
    float bandwidthStart = 0;
    float slotSize = 0;
    int slotCapacity = 0;

    void Describe(engine::Fields& f);
};

// The layers that a game's views stand in.
class ViewLayersSO : public engine::Asset {
public:
    std::unique_ptr<ViewLayerProvider> CreateViewLayerProvider() const;

    void Describe(engine::Fields& f) override;

private:
    std::vector<ViewLayerSpecification> m_layerSpecifications;
};

}  // namespace match3
