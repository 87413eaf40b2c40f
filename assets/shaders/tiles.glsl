// A lit floor of chequered tiles, laid out in world space. Joints this thin would flicker if they were geometry.
#define PIXEL_HOOK

#ifdef FRAGMENT
uniform float _TileSize; // = 1.25
uniform float _Chequer; // = 0.045
uniform float _Joint; // = 0.16

vec4 Pixel(vec4 color, vec3 local, vec3 world) {
    vec2 place = world.xz / _TileSize;
    vec2 pixelsFromJoint = abs(fract(place + 0.5) - 0.5) / max(fwidth(place), 1e-5);
    float joint = clamp(1.2 - min(pixelsFromJoint.x, pixelsFromJoint.y), 0.0, 1.0);
    float darker = mod(floor(place.x) + floor(place.y), 2.0) * _Chequer + joint * _Joint;
    return vec4(color.rgb * (1.0 - darker * vec3(0.8, 1.0, 1.3)), color.a);
}
#endif

#include "surface.glsl"
