// Floes, each a shade of its own, with black water between them. They lie in world space.
#define PIXEL_HOOK

#ifdef FRAGMENT
vec2 Hash(vec2 cell) {
    vec3 p = fract(cell.xyx * vec3(0.1031, 0.103, 0.0973));
    p += dot(p, p.yzx + 33.33);
    return fract((p.xx + p.yz) * p.zy);
}

vec4 Pixel(vec4 color, vec3 local, vec3 world) {
    vec2 place = world.xz / 3.2;
    vec2 corner = floor(place - 0.5);
    // The middles keep close enough to their cells' own for four of them to decide.
    vec2 nearest = vec2(9), second = vec2(9), floe = vec2(0);
    for (int i = 0; i < 4; ++i) {
        vec2 cell = corner + vec2(i % 2, i / 2);
        vec2 chance = Hash(cell);
        vec2 to = cell + 0.22 + chance * 0.56 - place;
        if (dot(to, to) < dot(nearest, nearest)) {
            second = nearest;
            nearest = to;
            floe = chance;
        } else if (dot(to, to) < dot(second, second)) {
            second = to;
        }
    }
    float inland = dot(nearest + second, normalize(second - nearest)) * 0.5 - 0.008 - floe.y * 0.03;
    float pixel = fwidth(place.x) + 1e-5;
    vec3 ice = mix(color.rgb * (0.85 + floe.x * 0.25), color.rgb + 0.22, 1.0 - smoothstep(0.025, 0.025 + pixel, inland));
    return vec4(mix(color.rgb * vec3(0.35, 0.6, 0.72), ice, smoothstep(0.0, pixel, inland)), color.a);
}
#endif

#include "surface.glsl"
