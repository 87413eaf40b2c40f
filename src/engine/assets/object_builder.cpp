/*
 * Builds object trees from JSON documents and from other trees, in two passes. For a file, `Build`
 * walks the description depth first, creates the objects and components and parks each component's
 * JSON in `m_components`, which `ReadComponents` goes through once the whole file is walked. For a
 * copy, `CopyTree` makes the twins and records each pair in a `Remap`, through which
 * `CopyFieldsBelow` then fills them.
 */
#include "engine/assets/object_builder.h"

#include "engine/assets/document.h"
#include "engine/assets/fields.h"
#include "engine/physics/layers.h"
#include "engine/scene/lifecycle.h"

#include <nlohmann/json.hpp>

namespace {

using Json = nlohmann::ordered_json;

std::unique_ptr<Component> CreateComponent(const TypeInfo& type) {
    return std::unique_ptr<Component>(static_cast<Component*>(type.create().release()));
}

/// Moves each shorthand into its component, which takes the shorthand's place in the order if it is not listed itself.
Json SpellOutShorthands(Json& description) {
    Json spelled = Json::object();
    for (auto& [key, value] : description.get_ref<Json::object_t&>()) {
        const auto* shorthand = TypeRegistry::FindShorthand(key);
        Json& entry = spelled[shorthand ? std::string(shorthand->component) : key];
        // A shorthand wins over the same field in the component's own object, whichever comes
        // first: if it comes later, this assignment overwrites the field; if earlier, `insert`
        // keeps the keys that are already there.
        if (shorthand && (entry.is_null() || entry.is_object()))
            entry[std::string(shorthand->field)] = std::move(value);
        else if (entry.is_object() && value.is_object())
            entry.insert(value.begin(), value.end());
        else
            entry = std::move(value);
    }
    return spelled;
}

int ReadLayer(const Reader& reader) {
    if (reader.IsNumber())
        return static_cast<int>(reader.Integer(0, Object::kLayerCount - 1));
    const std::optional<int> layer = Layers::Find(reader.String());
    if (!layer)
        reader.Fail("there is no such layer");
    return *layer;
}

// Walks the original and finds each twin through `remap`. A component that maps to itself has no
// twin and is left alone, which also covers a copy that sits inside its original. `Describe` is
// virtual, so the `Described` codec reaches the fields of the actual class.
void CopyFieldsBelow(const Object& original, const Remap& remap) {
    for (const auto& component : original.Components()) {
        const Ref<Component> from = component.get();
        if (const Ref<Component> to = remap(from); to != from)
            RecordCodec<Described>::Copy(*to, *from, remap);
    }
    for (const Object* child : original.ChildSpan())
        CopyFieldsBelow(*child, remap);
}

} // namespace

/// The building of one file.
class ObjectBuilder::FileBuild {
public:
    FileBuild(std::string file, Scene& scene) : m_file(std::move(file)), m_scene(scene) {}

    Object& Build(Json& description, Object* parent, std::string_view defaultName) {
        Object& object = Object::New(std::string(defaultName), m_scene, parent);
        const ReadContext context{.source = m_file, .object = &object};
        if (!description.is_object())
            Reader(description, context).Fail("expected an object");
        Json spelled = SpellOutShorthands(description);
        const Reader reader(spelled, context);
        if (reader.Has("name"))
            object.m_name = reader.Member("name").String();

        for (const std::string_view key : reader.Keys()) {
            const Reader value = reader.Member(key);
            // A capital first letter marks a component: "BoxCollider" goes to `AddComponent` and
            // "tag" to `ReadProperty`, which rejects keys it does not know. The cast is needed
            // because `isupper` is undefined for a negative `char`.
            if (!key.empty() && std::isupper(static_cast<unsigned char>(key[0])))
                AddComponent(object, key, value, spelled[std::string(key)]);
            else if (key != "name" && key != "children")
                ReadProperty(object, key, value);
        }
        // Children come after the object's own components, so `m_components` lists parents first:
        // a root with A and B and a child with C gives A, B, C.
        if (reader.Has("children") && reader.Member("children").Size() > 0) {
            for (Json& child : spelled["children"])
                Build(child, &object, "Object");
        }
        return object;
    }

    // Call once, after the last `Build`. The fields of all the file's components are read before
    // the first `OnLoaded`, so that call can look at other components of the file.
    void ReadComponents() {
        for (auto& [component, key, fields] : m_components) {
            const ReadContext context{.source = m_file, .object = &component->Owner()};
            const Reader reader = Reader(fields, context).Labelled(key);
            // "enabled" is handled here for every class and erased, so that it is not taken for
            // one of the class's own fields.
            if (reader.Has("enabled")) {
                component->m_enabled = reader.Member("enabled").Bool();
                fields.erase("enabled");
            }
            RecordCodec<Described>::Read(*component, reader);
        }
        for (const Pending& pending : m_components) {
            try {
                pending.component->OnLoaded();
            } catch (const std::exception& error) {
                throw AssetError(
                    fmt::format("{}: {}: {}", m_file, Lifecycle::Describe(*pending.component), error.what()));
            }
        }
    }

private:
    // `component` belongs to its object, which must outlive this entry. `key` keeps any "#2" for
    // error messages.
    struct Pending {
        Component* component;
        std::string key;
        Json fields;
    };

    /// "BoxCollider#2" is a second component of one class.
    void AddComponent(Object& object, std::string_view key, const Reader& reader, Json& fields) {
        // A null leaves the component out, and as this comes before the lookup, an unknown name
        // passes too.
        if (fields.is_null())
            return;
        const TypeInfo* type = TypeRegistry::Find(key.substr(0, key.find('#')));
        if (!type || type->kind != TypeInfo::Kind::Component)
            reader.Fail("there is no such component");
        m_components.push_back({&object.Attach(CreateComponent(*type)), std::string(key), std::move(fields)});
    }

    static void ReadProperty(Object& object, std::string_view key, const Reader& value) {
        if (key == "position")
            object.m_localPosition = value.As<Vec3>();
        else if (key == "rotation")
            object.m_localRotation = value.As<Quat>();
        else if (key == "scale")
            object.m_localScale = value.As<Vec3>();
        else if (key == "active")
            object.m_activeSelf = value.Bool();
        else if (key == "tag")
            object.m_tag = value.String();
        else if (key == "layer")
            object.m_layer = ReadLayer(value);
        else
            value.Fail("an object has no such property");
    }

    std::string m_file;
    Scene& m_scene;
    std::vector<Pending> m_components;
};

void ObjectBuilder::BuildScene(Scene& scene) {
    const std::string file = fmt::format("scenes/{}.json", scene.Name());
    Json document = Document::Load(file);
    if (!document.contains("children") || document.size() != 1 || !document["children"].is_array())
        throw AssetError(file + ": a scene holds a list of \"children\" and nothing else");
    FileBuild build(file, scene);
    for (Json& root : document["children"])
        build.Build(root, nullptr, "Object");
    // Runs after the last root is built, so components may refer to other roots of the scene.
    build.ReadComponents();
}

void ObjectBuilder::BuildTemplate(const std::string& file, const std::function<void(Object&)>& onBuilt) {
    Json document = Document::Load(file);
    FileBuild build(file, Lifecycle::Get().TemplateScene());
    // The file's stem is the default name: "models/tree.json" gives "tree" unless the JSON has a
    // "name".
    onBuilt(build.Build(document, nullptr, std::filesystem::path(file).stem().string()));
    build.ReadComponents();
}

Object& ObjectBuilder::CopyTree(const Object& original, Scene& scene, Object* parent, const Object* skipped,
                                Remap& remap) {
    Object& copy = Object::New(original.m_name, scene, parent);
    copy.m_tag = original.m_tag;
    copy.m_layer = original.m_layer;
    copy.m_activeSelf = original.m_activeSelf;
    copy.m_localPosition = original.m_localPosition;
    copy.m_localRotation = original.m_localRotation;
    copy.m_localScale = original.m_localScale;
    remap.Add(original, copy);

    for (const auto& owned : original.m_components) {
        const Component& component = *owned;
        const TypeInfo* type = TypeRegistry::Find(typeid(component));
        if (!type)
            throw std::logic_error(Lifecycle::Describe(component) + " cannot be copied: it lacks REGISTER_COMPONENT");
        if (component.m_destroyed)
            continue;
        Component& twin = copy.Attach(CreateComponent(*type));
        twin.m_enabled = component.m_enabled;
        remap.Add(component, twin);
    }
    // A copy placed inside its own original is not copied in turn.
    skipped = skipped ? skipped : &copy;
    // When A is copied into its own child B, the copy is already among B's children here. Without
    // the test the walk would enter the copy and never end.
    for (const Object* child : original.m_children) {
        if (child != skipped)
            CopyTree(*child, scene, &copy, skipped, remap);
    }
    return copy;
}

Object& ObjectBuilder::Copy(Object& original, Object* parent, const Object::Pose* pose, bool mayActivate,
                            Remap& remap) {
    Object& copy =
        CopyTree(original, parent ? parent->GetScene() : Lifecycle::Get().ActiveScene(), parent, nullptr, remap);
    // Keeps the copy inactive while its fields are unfilled. `exchange` runs whatever
    // `mayActivate` says, and the copy is activated at the end only if the original's own flag was
    // set and `mayActivate` is true.
    const bool active = std::exchange(copy.m_activeSelf, false) && mayActivate;
    CopyFieldsBelow(original, remap);
    if (pose)
        copy.SetPositionAndRotation(pose->position, pose->rotation);
    copy.SetActive(active);
    return copy;
}

Object& Object::Copy(Object& original, Object* parent, const Pose* pose, bool mayActivate) {
    Remap remap;
    return ObjectBuilder::Copy(original, parent, pose, mayActivate, remap);
}

// Copies the owner with its whole tree, then finds the component's twin through the remap.
Component& Object::Copy(Component& original, Object* parent, const Pose* pose, bool mayActivate) {
    Remap remap;
    ObjectBuilder::Copy(original.Owner(), parent, pose, mayActivate, remap);
    return *remap(Ref(&original));
}
