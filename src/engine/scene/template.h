#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/asset.h"

namespace engine {

class SceneObject;
class Stage;

// A tree of objects with components and filled fields, read once and copied often. In data:
//
//     {"Type": "Template", "Data": {
//         "Name": "Popup", "Rect": {"AnchorMin": [0, 0], "AnchorMax": [1, 1], "SizeDelta": [0, 0]},
//         "Components": [{"Type": "Image", "Data": {"Sprite": "UI/Panel"}}],
//         "Children": [{"Name": "Title", "Components": [{"Type": "Label", "Data": {"Text": "Hello"}}]},
//                      {"Template": "UI/Button", "Name": "Ok", "Set": {"Label:Label.Text": "OK"}}]}}
//
// A reference to an object or component of the same tree is its path from the root, "Title" or "Title:Label"; ":Image"
// is a component of the root. A child may be a copy of another template, with single fields set anew.
class Template : public Asset {
public:
    Template();
    ~Template() override;

    void Describe(Fields& f) override;

private:
    friend class Stage;
    class Content;

    std::unique_ptr<Content> m_content;
};

}  // namespace engine
