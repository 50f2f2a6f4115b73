/*
 * Turns a list of layer settings into a provider that finds layers by name.
 * CreateViewLayerProvider makes one layer for each entry of the asset's list and hands the
 * provider over unsealed, so its owner can add further layers until Seal is called. The provider
 * owns its layers, and what GetLayer returns points into them, so it must not outlive the
 * provider.
 */
#include "match3/views/bridge/view_layers.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"

namespace match3 {

using foundation::LogUtils;

static const engine::Registered<ViewLayersSO> s_viewLayers;

bool ViewLayerProvider::TryAddLayer(std::string name, FloatBandwidthViewLayer layer) {
    if (m_sealed) {
        LogUtils::WarningLog("Trying to add a layer to a sealed ViewLayerProvider");
        return false;
    }
    // The check comes before Set, so that a layer already handed out under this name is not
    // replaced.
    if (m_layers.Contains(name)) {
        LogUtils::WarningLog("Failed to add a layer to ViewLayerProvider (key may already exist)");
        return false;
    }
    m_layers.Set(std::move(name), std::make_unique<FloatBandwidthViewLayer>(layer));
    return true;
}

Maybe<IViewLayer> ViewLayerProvider::GetLayer(std::string_view name) {
    if (const auto* layer = m_layers.Find(name)) return layer->get();
    if (m_layers.empty()) {
        LogUtils::ErrorLog(fmt::format("Couldn't find layer '{}', no layers available, returning null", name), true);
        return {};
    }
    const auto& [firstName, first] = *m_layers.begin();
    LogUtils::WarningLog(fmt::format("Couldn't find layer '{}', returning first layer instead ('{}')", name, firstName));
    return first.get();
}

void ViewLayerSpecification::Describe(engine::Fields& f) {
    f("Layer", layer)("BandwidthStart", bandwidthStart)("SlotSize", slotSize)("SlotCapacity", slotCapacity);
}

std::unique_ptr<ViewLayerProvider> ViewLayersSO::CreateViewLayerProvider() const {
    auto provider = std::make_unique<ViewLayerProvider>();
    for (const ViewLayerSpecification& layer : m_layerSpecifications) {
        // With a start of 10, a slot size of 0.5 and a capacity of 4 the band runs from 10 to 12,
        // and order 3 stands at 11.5. A name that comes twice is logged and keeps its first entry.
        provider->TryAddLayer(layer.layer, {layer.bandwidthStart, layer.slotSize, layer.slotCapacity});
    }
    return provider;
}

void ViewLayersSO::Describe(engine::Fields& f) { f("LayerSpecifications", m_layerSpecifications); }

}  // namespace match3
