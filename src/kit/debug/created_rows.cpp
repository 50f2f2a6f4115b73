#include "kit/debug/created_rows.h"

#include "engine/scene/stage.h"
#include "engine/scene/template.h"

namespace debug {

engine::SceneObject& CreatedRows::Create(const engine::Template& original, engine::SceneObject& parent) {
    engine::SceneObject& row = parent.GetStage().Create(original, &parent);
    m_rows.Add(row);
    return row;
}

void CreatedRows::Clear() {
    for (const auto& row : std::exchange(m_rows, {})) {
        if (row) row->Destroy();
    }
}

}  // namespace debug
