#include "kit/foundation/texts/localised_text_font_group.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace foundation {

namespace {

const engine::Registered<LocalisedTextFontGroup> s_group;
const engine::Registered<LocalisedTextFontGroupLibrary> s_library;

}  // namespace

void LanguageFontPair::Describe(engine::Fields& f) { f("LanguageIdentifier", LanguageIdentifier)("AssetPath", AssetPath); }

void LocalisedTextFontGroup::Describe(engine::Fields& f) {
    f("fontKey", fontKey)("referenceFont", referenceFont)("fontOverrides", fontOverrides);
}

void LocalisedTextFontGroupLibrary::Describe(engine::Fields& f) { f("fontGroups", fontGroups); }

}  // namespace foundation
