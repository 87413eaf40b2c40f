// A lit floor of boards, bricks or slabs, each a shade of its own, laid out in world space.
#define PIXEL_HOOK

#ifdef FRAGMENT
uniform vec2 _Slab; // = 1.25 1.25
uniform float _Stagger; // = 0.5
uniform float _Variety; // = 0.1
uniform float _Joint; // = 0.22

vec4 Pixel(vec4 color, vec3 local, vec3 world) {
    vec2 place = world.xz / _Slab;
    vec2 pixel = max(fwidth(place), 1e-5);
    place.x += floor(place.y) * _Stagger;
    vec2 pixelsFromJoint = abs(fract(place + 0.5) - 0.5) / pixel;
    float joint = clamp(1.3 - min(pixelsFromJoint.x, pixelsFromJoint.y), 0.0, 1.0);
    vec2 slab = floor(place);
    float shade = fract(dot(slab, vec2(0.7549, 0.5698)) + slab.x * slab.y * 0.37);
    return vec4(color.rgb * (1.0 - (shade * _Variety + joint * _Joint) * vec3(0.85, 1.0, 1.15)), color.a);
}
#endif

#include "surface.glsl"
