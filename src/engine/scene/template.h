#pragma once

#include <memory>
#include <string_view>

#include "engine/assets/asset.h"

namespace engine {

class Living;
class SceneObject;
class Stage;

// A tree of objects with components and filled fields, read once and copied often. In data:
//
//     {"Type": "Template", "Data": {
//         "Name": "Popup", "Rect": "Fill",
//         "Components": [{"Type": "Image", "Data": {"Sprite": "UI/Panel"}}],
//         "Children": [{"Name": "Title", "Components": [{"Type": "Label", "Data": {"Text": "Hello"}}]},
//                      {"Template": "UI/Button", "Name": "Ok", "Set": {"Label:Label.Text": "OK"}}]}}
//
// "Rect" is a RectPlacement, "Fill" for all of the parent, or {"Fill": [left, bottom, right, top]} to leave margins.
// A reference to an object or component of the same tree is its path from the root, "Title" or "Title:Label"; ":Image"
// is a component of the root. An object may be a copy of another template, with single fields set anew, "Icon.Active"
// or "Icon:Image.Colour", and with further components and children; "ChildrenIn" names the part that takes these.
class Template : public Asset {
public:
    Template();
    ~Template() override;

    void Read(const Value& data, AssetReader& reader) override;
    void Release() override;

    // The object that copies are made of, to look something up in; none for a broken template.
    const SceneObject* Original() const;

    // The object of a path as above, or its first component that fits; none when there is no such thing.
    static Living* FindByPath(SceneObject& root, std::string_view path, bool (*fits)(const Living&));

private:
    friend class Stage;
    class Content;
    class Builder;

    std::unique_ptr<Content> m_content;
};

}  // namespace engine
