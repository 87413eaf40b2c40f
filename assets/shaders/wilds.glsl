// Open ground with lighter and darker patches. They lie in world space, so the mesh can move along unnoticed.
#define PIXEL_HOOK
#ifdef FRAGMENT
float Hash(vec2 cell) {
    return fract(sin(dot(mod(cell, 97.0), vec2(12.9898, 78.233))) * 437.585);
}

// Linear over triangles, which gives the patches straight edges like the rest of the world.
float Facets(vec2 place) {
    vec2 cell = floor(place);
    vec2 f = fract(place);
    vec2 corner = f.x > f.y ? vec2(1, 0) : vec2(0, 1);
    return Hash(cell) * (1.0 - max(f.x, f.y)) + Hash(cell + corner) * abs(f.x - f.y) + Hash(cell + 1.0) * min(f.x, f.y);
}

vec4 Pixel(vec4 color, vec3 local, vec3 world) {
    float height = Facets(mat2(0.28, 0.11, -0.2, 0.26) * world.xz);
    float shade = step(0.58, height) * 0.11 + step(0.74, height) * 0.07 - step(height, 0.32) * 0.09;
    return vec4(color.rgb * (1.0 + shade), color.a);
}
#endif
#include "surface.glsl"
