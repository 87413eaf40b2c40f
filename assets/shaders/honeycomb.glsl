// A lit floor of six-sided flags, each a shade of its own, laid out in world space.
#define PIXEL_HOOK

#ifdef FRAGMENT
uniform float _TileSize; // = 1.4

vec4 Pixel(vec4 color, vec3 local, vec3 world) {
    const vec2 period = vec2(1.0, 1.7320508);
    vec2 place = world.xz / _TileSize;
    vec2 even = mod(place, period) - period / 2.0;
    vec2 odd = mod(place - period / 2.0, period) - period / 2.0;
    vec2 within = dot(even, even) < dot(odd, odd) ? even : odd;
    float toJoint = 0.5 - max(abs(within.x), dot(abs(within), period / 2.0));
    float joint = clamp(1.4 - toJoint / max(fwidth(place.y), 1e-5), 0.0, 1.0);
    vec2 flag = floor((place - within) / period * 2.0 + 0.5);
    float shade = fract(dot(flag, vec2(0.7549, 0.5698)) + flag.x * flag.y * 0.37);
    return vec4(color.rgb * (1.0 - (shade * 0.11 + joint * 0.22) * vec3(0.85, 1.0, 1.05)), color.a);
}
#endif

#include "surface.glsl"
