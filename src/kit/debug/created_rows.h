#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"

namespace engine {
class SceneObject;
class Template;
}  // namespace engine

namespace debug {

// Rows that a page makes for what there is now, and takes away before it looks again.
class CreatedRows {
public:
    engine::SceneObject& Create(const engine::Template& original, engine::SceneObject& parent);
    void Clear();

private:
    engine::List<engine::Ref<engine::SceneObject>> m_rows;
};

}  // namespace debug
