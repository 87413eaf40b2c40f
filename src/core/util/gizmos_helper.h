#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

inline namespace QuillLib {

/// Takes requests for debug drawing. The shipped game draws none of them, so they may be made freely.
class GizmosHelper : public Component {
public:
    static Ref<GizmosHelper> GetGizmosHelper();

    void AddSphere(Vec3 /*position*/, float /*radius*/, Color /*color*/, float /*duration*/ = 0) {}
    void AddBox(Vec3 /*position*/, Vec3 /*size*/, Color /*color*/, float /*duration*/ = 0) {}
    void AddText(Vec3 /*position*/, std::string_view /*text*/, Color /*color*/, int /*fontSize*/,
                 float /*duration*/ = 0) {}
    void AddLineTo(Vec3 /*from*/, Vec3 /*to*/, Color /*color*/, float /*duration*/ = 0) {}
    void AddLine(Vec3 /*from*/, Vec3 /*direction*/, Color /*color*/, float /*duration*/ = 0) {}
};

} // namespace QuillLib
