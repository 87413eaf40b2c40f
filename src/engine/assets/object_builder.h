#pragma once

#include "engine/scene/object.h"

#include <functional>
#include <string>

class Remap;

/// Makes object trees, from files and from other trees. For the engine's own use. All objects and components of a tree
/// exist before any field is filled, so references can point anywhere in it.
class ObjectBuilder {
public:
    static void BuildScene(Scene& scene);
    /// `onBuilt` gets the root before the fields are read, so that templates can refer to each other.
    static void BuildTemplate(const std::string& file, const std::function<void(Object&)>& onBuilt);
    static Object& Copy(Object& original, Object* parent, const Object::Pose* pose, bool mayActivate, Remap& remap);

private:
    class FileBuild;

    static Object& CopyTree(const Object& original, Scene& scene, Object* parent, const Object* skipped, Remap& remap);
};
