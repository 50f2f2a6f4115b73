#include "services/adverts/debug/indicator.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/scene/scene_object.h"

namespace adverts {

static const engine::Registered<ButtonImageToWhite> s_indicator;

void ButtonImageToWhite::Show(bool isGood) { Object().Find<engine::Image>()->SetColour({isGood ? 0.f : 1.f, isGood ? 1.f : 0.f, 0, 1}); }

void ButtonImageToWhite::Reset() { Object().Find<engine::Image>()->SetColour({1, 1, 1, 1}); }

void ButtonImageToWhite::Describe(engine::Fields& f) { f("Reset", &ButtonImageToWhite::Reset); }

}  // namespace adverts
