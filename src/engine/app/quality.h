#pragma once

namespace engine {

// How much the device is asked to do for each picture. Light falls on corners, and a shadow is a drawn shape: for lights per
// pixel, a shadow's resolution and its cascades the renderer has no use.
struct Quality {
    enum class AnisotropicFiltering { Disable, Enable, ForceEnable };
    enum class ShadowResolution { Low, Medium, High, VeryHigh };
    enum class ShadowQuality { Disable, HardOnly, All };

    int targetFrameRate = 60;  // never more than 60
    int pixelLightCount = 4;
    int antiAliasing = 0;        // 0 leaves the edges of meshes hard; any other number softens them
    int textureMipmapLimit = 0;  // how often pictures are halved
    AnisotropicFiltering anisotropicFiltering =
        AnisotropicFiltering::Enable;  // ForceEnable makes pictures in perspective sharper, if they are loaded after it was set

    int shadowDistance = 200;  // what lies farther from the camera throws no shadow
    ShadowResolution shadowResolution = ShadowResolution::Medium;
    ShadowQuality shadowQuality = ShadowQuality::All;
    int shadowCascades = 1;
    float shadowCascade2Split = 1.f / 3;
};

}  // namespace engine
