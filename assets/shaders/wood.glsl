// Wood that was modelled in shades of the palette's "wood", and takes the same shades of _WoodColor.
#define FACE_HOOK

#ifdef VERTEX
uniform vec4 _ModelledColor;
uniform vec4 _WoodColor;

void Face(inout Vertex v) {
    v.color.rgb *= _WoodColor.rgb / _ModelledColor.rgb;
}
#endif

#include "surface.glsl"
