#include "game/world_ui/menus/menu_bases.h"

namespace world_ui {

void FMMenuPopup::ShowOneFace(const std::vector<const SceneObjects*>& faces, std::size_t shown) {
    for (const SceneObjects* face : faces) {
        for (const auto& object : *face) object->SetActive(faces.at(shown)->Contains(object));
    }
}

}  // namespace world_ui
