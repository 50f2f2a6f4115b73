#include "engine/draw/mask.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace engine {

static const Registered<Mask> s_mask;

void Mask::Describe(Fields& f) { f("UsesShape", m_usesShape)("ShowsGraphic", m_showsGraphic); }

}  // namespace engine
