// Finding what is made again and again, and never destroyed.

#include "driver.h"
#include "engine/scene/object.h"
#include "engine/scene/scene.h"

#include <nlohmann/json.hpp>

namespace {

void Count(const Object& object, std::map<std::string, int>& counts) {
    ++counts[object.Path()];
    for (const Object* child : object.ChildSpan())
        Count(*child, counts);
}

std::map<std::string, int> Census() {
    std::map<std::string, int> counts;
    for (const Ref<Object>& root : Scenes::Roots())
        Count(*root, counts);
    return counts;
}

} // namespace

REGISTER_STATUS("census", Census);
