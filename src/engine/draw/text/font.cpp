#include "engine/draw/text/font.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace engine {

static const Registered<Font> s_font;

void Font::Describe(Fields& f) { f("Family", m_family)("Weight", m_weight)("SpriteFolder", m_spriteFolder); }

}  // namespace engine
