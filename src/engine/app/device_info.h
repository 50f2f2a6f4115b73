#pragma once

#include <string>

namespace engine {

class Screen;

// What kind of device the game runs on. Empty or 0 is what it doesn't tell.
struct DeviceInfo {
    std::string platform;         // "Linux"
    std::string operatingSystem;  // with its version
    std::string windowLibraryVersion;
    std::string model;
    std::string name;  // that its owner has given it
    int memoryMegabytes = 0;
    int processorMegahertz = 0;
    int processorCores = 0;

    // Known once the window is open.
    std::string graphicsVendor;
    std::string graphicsName;
    std::string graphicsVersion;
    int graphicsID = 0;
    int graphicsMemoryMegabytes = 0;

    // Without what only the screen can tell.
    static DeviceInfo Read();
    static DeviceInfo Read(const Screen& screen);
};

}  // namespace engine
