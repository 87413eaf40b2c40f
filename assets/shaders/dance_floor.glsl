// Glass tiles, some of which light up on each beat.
#define PIXEL_HOOK

#ifdef FRAGMENT
vec4 Pixel(vec4 color, vec3 local, vec3 world) {
    vec2 place = world.xz / 1.5;
    vec2 tile = floor(place);
    float turn = mod(tile.x * 2.0 + tile.y * 3.0 + floor(u_time.x * 0.8), 7.0);
    vec3 lamp = turn < 0.5 ? vec3(1.0, 0.5, 0.8) : turn < 1.5 ? vec3(0.45, 0.92, 1.0) : turn < 2.5 ? vec3(1.0, 0.88, 0.5) : color.rgb;
    vec2 inside = clamp((0.46 - abs(fract(place) - 0.5)) / max(fwidth(place), 1e-5), 0.0, 1.0);
    return vec4(mix(color.rgb * 0.72, mix(color.rgb, lamp, 0.65), inside.x * inside.y), color.a);
}
#endif

#include "surface.glsl"
