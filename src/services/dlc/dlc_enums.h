/*
 * Names the kinds, sources and policies of manifests, and the platforms, languages and quality
 * levels of downloadable content.
 */
#pragma once

#include <cstdint>

namespace dlc {

enum class ManifestType { GameContent, OTAContent, EventContent };
enum class ManifestSource { None, EmbeddedMock, Embedded, Remote, RemoteCached };
enum class ManifestProviderStartupPolicy { RemoteOverLocal, LocalOverRemote };
enum class ManifestProviderReloadPolicy { NextSession, Immediately };

// Each platform has a bit of its own, so IOS and Android together are 3. All sets all 16 bits,
// also those without a name.
enum class DLCPlatform : std::uint16_t { None = 0, IOS = 1, Android = 2, Windows = 4, MacOSX = 8, WebGL = 16, All = 65535 };
// Bits again: a further language would take 4096.
enum class DLCLanguage : std::uint16_t {
    None = 0,
    English = 1,
    French = 2,
    Italian = 4,
    German = 8,
    Spanish = 16,
    SpanishLatinAmerican = 32,
    PortugueseBrazilian = 64,
    Russian = 128,
    Korean = 256,
    Japanese = 512,
    ChineseSimplified = 1024,
    ChineseTraditional = 2048,
    All = 65535
};
enum class DLCQualityLevel : std::uint16_t { None = 0, Low = 1, Medium = 2, High = 4, All = 65535 };

}  // namespace dlc
