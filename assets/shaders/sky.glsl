// A backdrop that runs from _Color at the foot of the screen to _TopColor at its head.
#include "picture.glsl"

#ifdef FRAGMENT
uniform vec4 _TopColor;
uniform vec4 _Color; // = 1 1 1 1

void main() {
    o_color = mix(_Color, _TopColor, v_uv.y);
}
#endif
