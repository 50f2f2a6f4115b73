#include "kit/debug/general/label_pages.h"

#include <fmt/core.h>

#include "engine/app/device_info.h"
#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/base/enum_names.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/text/label.h"
#include "engine/platform/locales.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/sound/sound_clip.h"
#include "kit/foundation/build/build_data.h"
#include "kit/foundation/texts/culture_info.h"
#include "kit/profiling/app_memory_usage.h"

namespace debug {

namespace {

const engine::Registered<DeviceInfoPage> s_deviceInfoPage;
const engine::Registered<ResourcePage> s_resourcePage;

std::string SystemLanguage() {
    const auto locales = engine::PreferredLocales();
    return locales.empty() ? "" : foundation::CultureInfo(locales.front().language).EnglishName();
}

std::size_t CountObjects(const engine::SceneObject& object) {
    std::size_t count = 1;
    for (const engine::SceneObject* child : object.Children()) count += CountObjects(*child);
    return count;
}

}  // namespace

void LabelPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("TemplateLabel", m_templateLabel)("Rows", m_rows);
}

void LabelPage::OnPageOpened() {
    OnPageClosed();
    AddLabels();
    DebugMenuPage::OnPageOpened();
}

void LabelPage::OnPageClosed() {
    for (const auto& label : std::exchange(m_activeLabels, {})) {
        if (label) label->Destroy();
    }
}

void LabelPage::AddTitle(const std::string& title) { AddLine("<u>" + title + "</u>").SetRichText(true); }

void LabelPage::AddLabel(const std::string& key, const std::string& value) { AddLine(key + ": " + value); }

engine::Label& LabelPage::AddLine(std::string text) {
    engine::SceneObject& line = Object().GetStage().Create(*m_templateLabel, m_rows.Get());
    m_activeLabels.Add(line);
    engine::Label& label = *line.Find<engine::Label>();
    label.SetText(std::move(text));
    return label;
}

void DeviceInfoPage::AddLabels() {
    const auto build = foundation::Build::Data(GetEngine().GetAssets());
    const auto device = engine::DeviceInfo::Read(GetEngine().GetScreen());
    AddTitle("App");
    AddLabel("Product Name", build->ApplicationIdentifier());
    AddLabel("Platform", device.platform);
    AddLabel("Version", build->ApplicationVersion());
    AddLabel("Install Mode", engine::EnumName(build->StoreVendor()));
    AddLabel("SDL", device.windowLibraryVersion);
    AddTitle("Device Hardware");
    AddLabel("VRam", std::to_string(device.graphicsMemoryMegabytes));
    AddLabel("Ram", std::to_string(device.memoryMegabytes));
    AddLabel("CPU Clock Speed", std::to_string(device.processorMegahertz));
    AddLabel("CPU Core Count", std::to_string(device.processorCores));
    AddTitle("Device Software");
    AddLabel("System Lanugage", SystemLanguage());
    AddLabel("OS", device.operatingSystem);
    AddLabel("Device Name", device.name);
    AddLabel("Model", device.model);
}

std::string ResourcePage::SizeText(std::int64_t bytes) {
    constexpr std::int64_t k_step = 1024;
    const char* const units[] = {"B", "KB", "MB", "GB", "TB"};
    const char* const* unit = units;
    for (; bytes > k_step && *unit != units[4]; ++unit) bytes /= k_step;
    return fmt::format("{} {}", bytes, *unit);
}

void ResourcePage::AddLabels() {
    engine::Assets& assets = GetEngine().GetAssets();
    const auto count = [](const auto& things) { return std::to_string(things.size()); };
    AddLabel("Textures", count(assets.Held<engine::Sprite>()));
    AddLabel("Sounds", count(assets.Held<engine::SoundClip>()));
    AddLabel("Meshes", count(assets.Held<engine::Mesh>()));
    AddLabel("Materials", count(assets.Held<engine::Material>()));
    std::size_t objects = 0, components = 0;
    for (const engine::SceneObject* root : Object().GetStage().Roots()) {
        objects += CountObjects(*root);
        components += root->FindAllInChildren<engine::Component>().size();
    }
    AddLabel("Scene Objects", std::to_string(objects));
    AddLabel("Components", std::to_string(components));
    AddLabel("Approximate Allocated Memory", SizeText(profiling::AppMemoryUsage::CaptureHeap().ManagedHeapUsedBytes));
}

}  // namespace debug
