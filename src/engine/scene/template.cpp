#include "engine/scene/template.h"

#include "engine/app/engine.h"
#include "engine/assets/asset_reader.h"
#include "engine/base/rotation.h"
#include "engine/data/fields.h"
#include "engine/data/members.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template_content.h"

namespace engine {

namespace {

const Registered<Template> s_template;

// Stands for members such as "Children" where the other members are read. They are skipped there, and read separately.
struct ReadApart {};

}  // namespace

template <>
struct DataForm<ReadApart> {
    static void Read(ReadApart&, const Value&, DataReader&) {}
    static Value Write(const ReadApart&, FieldStyle) { return {}; }
};

namespace {

// A placement's members, or "Fill", or {"Fill": [left, bottom, right, top]} for margins.
struct PlacementForm : DataForm<std::optional<RectPlacement>> {
    static void Read(std::optional<RectPlacement>& target, const Value& from, DataReader& reader) {
        const Value* margins = from.Find("Fill");
        if (!from.IsText() && !margins) return DataForm::Read(target, from, reader);
        if (margins ? from.AsObject().size() > 1 : from.AsText() != "Fill") reader.Fail("expected \"Fill\", alone or with its margins");
        glm::vec4 margin(0);
        if (margins) DataForm<glm::vec4>::Read(margin, *margins, reader);
        RectPlacement& rect = target ? *target : target.emplace();
        rect.anchorMin = {0, 0};
        rect.anchorMax = {1, 1};
        rect.SetOffsets({margin.x, margin.y}, {-margin.z, -margin.w});
    }
};

struct ObjectData {
    explicit ObjectData(const SceneObject& object)
        : name(object.Name()),
          isActive(object.IsActive()),
          layer(object.Layer()),
          position(object.LocalPosition()),
          rotation(object.LocalRotation()),
          scale(object.LocalScale()) {
        if (object.HasRect()) rect = object.Placement();
    }

    void Describe(Fields& f) {
        f("Name", name)("Active", isActive)("Layer", layer)("Position", position)("Rotation", rotation)("Scale", scale);
        f("Rect", rect, TypeOf<std::optional<RectPlacement>, PlacementForm>());
        f("Components", apart)("Children", apart)("ChildrenIn", apart)("Template", apart)("Set", apart);
    }

    std::string name;
    bool isActive;
    int layer;
    glm::vec3 position;
    glm::quat rotation;
    glm::vec3 scale;
    std::optional<RectPlacement> rect;
    ReadApart apart;
};

Maybe<SceneObject> FindObject(SceneObject& root, std::string_view path) { return path.empty() ? Maybe(root) : root.FindChild(path); }

const Value::Array& Items(const Value& data, std::string_view name) {
    static const Value::Array none;
    const Value* items = data.Find(name);
    return items && items->IsArray() ? items->AsArray() : none;
}

}  // namespace

// Reads the data in two passes: first all objects with their names and components, then the components' members, which
// may refer to any of them.
class Template::Builder {
public:
    explicit Builder(AssetReader& reader) : m_reader(reader), m_stage(reader.GetEngine().GetStage()) {}

    std::unique_ptr<Content> Build(const Value& data) {
        std::unique_ptr<SceneObject> root = MakeObject(data, nullptr);
        m_reader.SetRoot(root.get());
        Fill(data, *root, "");
        std::string path = root->m_name;
        Check(*root, path);
        return std::make_unique<Content>(std::move(root), m_parts);
    }

private:
    std::unique_ptr<SceneObject> MakeObject(const Value& data, SceneObject* parent) {
        std::unique_ptr<SceneObject> object;
        if (const Value* original = data.Find("Template")) object = CopyTemplate(original->AsText());
        if (!object) {
            object = std::make_unique<SceneObject>(m_stage, "");
            if (parent) object->m_layer = parent->m_layer;
        }
        ReadObject(data, *object);
        for (const Value& item : Items(data, "Components")) MakeComponent(item, *object);
        SceneObject& holder = HolderOfChildren(data, *object);
        for (const Value& item : Items(data, "Children")) {
            SceneObject* child = MakeObject(item, &holder).release();
            child->Link(&holder);
            m_children[&item] = child;
        }
        return object;
    }

    SceneObject& HolderOfChildren(const Value& data, SceneObject& object) {
        const Value* path = data.Find("ChildrenIn");
        if (!path) return object;
        if (const auto holder = FindObject(object, path->AsText())) return *holder;
        m_reader.AddProblem("there is no \"" + path->AsText() + "\" to put the children in");
        return object;
    }

    void ReadObject(const Value& data, SceneObject& object) {
        ObjectData fields(object);
        if (const Value* name = data.Find("Name"); name && name->IsText()) m_reader.SetSubject(name->AsText());
        Guard([&] { DataForm<ObjectData>::Read(fields, data, m_reader); });
        if (fields.rect && data.Find("Position") && glm::vec2(fields.position) != glm::vec2(0)) {
            m_reader.AddProblem("its \"Rect\" says where it lies, so \"Position\" moves it only in depth");
        }
        object.m_name = fields.name;
        object.m_isActive = fields.isActive;
        object.m_layer = fields.layer;
        object.m_localRotation = fields.rotation;
        object.m_localScale = fields.scale;
        object.m_localPosition = fields.position;
        object.m_rect = fields.rect;
    }

    std::unique_ptr<SceneObject> CopyTemplate(const std::string& name) {
        const auto original = std::dynamic_pointer_cast<Template>(
            m_reader.FindAsset(name, [](const Described& asset) { return dynamic_cast<const Template*>(&asset) != nullptr; }));
        if (!original) return nullptr;
        if (!original->m_content) {
            m_reader.AddProblem("the template \"" + name + "\" is broken or contains this one");
            return nullptr;
        }
        const std::vector<SceneObject*> copies = original->m_content->Copy(m_stage);
        for (std::size_t i = 0; i < copies.size(); ++i) {
            const auto& parts = original->m_content->Nodes()[i].parts;
            for (std::size_t j = 0; j < parts.size(); ++j) m_parts[copies[i]->m_components[j].get()] = parts[j];
        }
        return std::unique_ptr<SceneObject>(copies.front());
    }

    void MakeComponent(const Value& item, SceneObject& object) {
        const Value* name = item.Find("Type");
        const auto isComponent = [](const TypeEntry& entry) { return entry.Is<Component>(); };
        const TypeEntry* type = name && name->IsText() ? TypeRegistry::Find(name->AsText(), isComponent) : nullptr;
        if (!type) {
            m_reader.AddProblem("there is no component " + (name ? WriteJson(*name) : "without a \"Type\""));
            return;
        }
        auto* component = dynamic_cast<Component*>(type->create().release());
        object.AddComponent(std::unique_ptr<Component>(component));
        m_parts[component] = std::make_shared<Content::Part>(Content::Part{.type = type});
        m_components[&item] = component;
    }

    void Fill(const Value& data, SceneObject& object, const std::string& path) {
        for (const Value& item : Items(data, "Components")) {
            const auto component = m_components.find(&item);
            if (component == m_components.end()) continue;
            m_reader.SetSubject(path, m_parts[component->second]->type->shortName);
            Guard([&] { FillComponent(item, *component->second); });
        }
        if (const Value* set = data.Find("Set")) {
            m_reader.SetSubject(path);
            Guard([&] {
                for (const Value::Member& member : set->AsObject()) Set(object, member.name, member.value);
            });
        }
        for (const Value& item : Items(data, "Children")) {
            SceneObject& child = *m_children.at(&item);
            Fill(item, child, path.empty() ? child.m_name : path + "/" + child.m_name);
        }
    }

    void Check(const SceneObject& object, std::string& path) {
        for (const auto& component : object.m_components) {
            m_reader.SetSubject(path, m_parts[component.get()]->type->shortName);
            Guard([&] { component->Check(m_reader); });
        }
        const std::size_t length = path.size();
        for (const SceneObject* child : object.m_children) {
            (path += '/') += child->m_name;
            Check(*child, path);
            path.resize(length);
        }
    }

    void FillComponent(const Value& item, Component& component) {
        for (const Value::Member& member : item.AsObject()) {
            if (member.name == "Data") {
                FillMembers(component, member.value);
            } else if (member.name == "Enabled") {
                component.m_isEnabled = member.value.AsBool();
            } else if (member.name != "Type") {
                m_reader.OnUnknownMember(member.name, {"Type", "Enabled", "Data"});
            }
        }
    }

    void FillMembers(Component& component, const Value& data) {
        std::shared_ptr<Content::Part>& known = m_parts[&component];
        // another template shares this record, so it gets a copy to change
        if (known.use_count() > 1) known = std::make_shared<Content::Part>(*known);
        Content::Part& part = *known;
        const int foundBefore = m_reader.FoundObjects();
        ReadMembers(component, data, m_reader);
        part.hasReferences |= m_reader.FoundObjects() > foundBefore;
        for (const FoundMember& member : MembersOf(component)) {
            if (!data.Find(member.name)) continue;
            const std::ptrdiff_t offset = static_cast<char*>(member.address) - reinterpret_cast<char*>(&component);
            const bool isKnown =
                std::any_of(part.fields.begin(), part.fields.end(), [=](const auto& field) { return field.offset == offset; });
            if (isKnown) continue;
            if (offset < 0 || offset >= static_cast<std::ptrdiff_t>(part.type->size)) {
                m_reader.AddProblem(std::string(member.name) + " is no member of the component itself");
                continue;
            }
            part.fields.push_back({offset, member.type});
        }
    }

    // Sets a single field of a copied template; the target is "Icon.Active" or "Icon:Image.Colour", from the copy's root.
    void Set(SceneObject& root, std::string_view target, const Value& value) {
        const auto colon = target.find(':');
        const auto point = colon == target.npos ? target.rfind('.') : target.find('.', colon);
        const std::string_view objectPath = target.substr(0, std::min(colon, point == target.npos ? 0 : point));
        const auto object = FindObject(root, objectPath);
        const auto component =
            object && colon != target.npos ? object->FindByTypeName(target.substr(colon + 1, point - colon - 1)) : Maybe<Component>();
        if (!object || (colon != target.npos && (!component || point == target.npos))) {
            m_reader.AddProblem("there is nothing to set at \"" + std::string(target) + "\"");
            return;
        }
        const Value data = Wrap(target.substr(point == target.npos ? 0 : point + 1), value);
        if (component) {
            FillMembers(*component, data);
        } else {
            ReadObject(data, *object);
        }
    }

    // Makes the data that sets a member by its path: {"Style": {"Size": 3}} for "Style.Size".
    static Value Wrap(std::string_view field, const Value& value) {
        const auto point = field.find('.');
        if (point == field.npos) return Value::Object{{std::string(field), value}};
        return Value::Object{{std::string(field.substr(0, point)), Wrap(field.substr(point + 1), value)}};
    }

    template <class Call>
    void Guard(Call&& call) {
        try {
            call();
        } catch (const DataError& error) {
            m_reader.AddProblem(error.what());
        }
    }

    AssetReader& m_reader;
    Stage& m_stage;
    Content::Parts m_parts;
    std::unordered_map<const Value*, Component*> m_components;
    std::unordered_map<const Value*, SceneObject*> m_children;
};

Template::Template() = default;
Template::~Template() = default;

void Template::Read(const Value& data, AssetReader& reader) { m_content = Builder(reader).Build(data); }

void Template::Release() { m_content = nullptr; }

const SceneObject* Template::Original() const { return m_content ? m_content->Nodes().front().original : nullptr; }

Living* Template::FindByPath(SceneObject& root, std::string_view path, bool (*fits)(const Living&)) {
    const auto colon = path.find(':');
    const auto object = FindObject(root, path.substr(0, colon));
    if (!object) return nullptr;
    if (colon != path.npos) {
        const auto component = object->FindByTypeName(path.substr(colon + 1));
        return component && fits(*component) ? component.Get() : nullptr;
    }
    if (fits(*object)) return object.Get();
    for (const auto& component : object->Components()) {
        if (fits(*component)) return component.get();
    }
    return nullptr;
}

}  // namespace engine
