#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"

namespace foundation {

struct LanguageFontPair {
    std::string LanguageIdentifier;  // the code of a language, such as "ar"; empty for all that have no font of their own
    std::string AssetPath;

    void Describe(engine::Fields& f);
};

// One typeface of the game and what stands in for it in languages that it doesn't suit.
class LocalisedTextFontGroup : public engine::Asset {
public:
    std::string fontKey;  // the name of the font that labels are made with
    LanguageFontPair referenceFont;
    engine::List<LanguageFontPair> fontOverrides;

    void Describe(engine::Fields& f) override;
};

class LocalisedTextFontGroupLibrary : public engine::Asset {
public:
    engine::List<std::shared_ptr<LocalisedTextFontGroup>> fontGroups;

    void Describe(engine::Fields& f) override;
};

}  // namespace foundation
