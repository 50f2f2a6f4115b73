#include "engine/app/device_info.h"

#include <SDL.h>
#include <cstdlib>
#include <epoxy/gl.h>
#include <fmt/core.h>
#include <fstream>
#include <unistd.h>

#include "engine/app/screen.h"
#include "engine/draw/graphics_thread.h"

namespace engine {

namespace {

std::string FirstLine(const char* path) {
    std::string line;
    std::getline(std::ifstream(path), line);
    return line;
}

std::string GraphicsText(GLenum name) {
    const auto* text = reinterpret_cast<const char*>(glGetString(name));
    return text ? text : "";
}

}  // namespace

DeviceInfo DeviceInfo::Read() {
    DeviceInfo info;
    SDL_version library;
    SDL_GetVersion(&library);
    info.platform = SDL_GetPlatform();
    info.windowLibraryVersion = fmt::format("{}.{}.{}", library.major, library.minor, library.patch);
    info.processorCores = SDL_GetCPUCount();
    info.operatingSystem = FirstLine("/proc/sys/kernel/ostype") + " " + FirstLine("/proc/sys/kernel/osrelease");
    info.model = FirstLine("/sys/class/dmi/id/product_name");
    info.name = FirstLine("/proc/sys/kernel/hostname");
    info.memoryMegabytes = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGE_SIZE) / 1024);
    info.processorMegahertz = std::atoi(FirstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq").c_str()) / 1000;
    info.graphicsID = static_cast<int>(std::strtol(FirstLine("/sys/class/drm/card0/device/device").c_str(), nullptr, 16));
    info.graphicsMemoryMegabytes =
        static_cast<int>(std::atoll(FirstLine("/sys/class/drm/card0/device/mem_info_vram_total").c_str()) / (1024 * 1024));
    return info;
}

DeviceInfo DeviceInfo::Read(const Screen& screen) {
    DeviceInfo info = Read();
    if (!screen.Window()) return info;
    screen.Graphics().Run([&] {
        info.graphicsVendor = GraphicsText(GL_VENDOR);
        info.graphicsName = GraphicsText(GL_RENDERER);
        info.graphicsVersion = GraphicsText(GL_VERSION);
    });
    return info;
}

}  // namespace engine
