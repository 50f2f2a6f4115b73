#pragma once

#include <string>

namespace engine {

class Screen;

// What kind of device the game runs on. What it doesn't tell is empty or 0.
struct DeviceInfo {
    std::string platform;         // "Linux"
    std::string operatingSystem;  // with its version
    std::string windowLibraryVersion;
    std::string model;
    std::string name;  // that its owner has given it
    int memoryMegabytes = 0;
    int processorMegahertz = 0;
    int processorCores = 0;

    // The graphics are known once the window is open.
    std::string graphicsVendor;
    std::string graphicsName;
    std::string graphicsVersion;
    int graphicsID = 0;
    int graphicsMemoryMegabytes = 0;

    // Reads the facts. Without a screen, what only that can tell is left out.
    static DeviceInfo Read();
    static DeviceInfo Read(const Screen& screen);
};

}  // namespace engine
