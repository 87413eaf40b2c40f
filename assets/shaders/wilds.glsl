// Open ground of two kinds, perhaps with a vein between them, and trails across it. It lies in world space, so the mesh
// can move along unnoticed.
#define FACE_HOOK
#define PIXEL_HOOK
#include "trails.glsl"

#ifdef FRAGMENT
uniform vec4 _TrailColor;
uniform vec4 _PatchColor;
uniform vec4 _LineColor; // Its alpha is the width of the veins, if there are any.

vec4 Pixel(vec4 light, vec3 local, vec3 world) {
    float height = Facets(mat2(0.28, 0.11, -0.2, 0.26) * world.xz);
    vec2 toTrails = ToTrails(InPattern(world));
    float toTrail = min(toTrails.x, toTrails.y) + height * 1.8;

    vec3 low = v_ground * (0.88 + step(0.3, height) * 0.12 + step(0.44, height) * 0.1);
    vec3 high = _PatchColor.rgb * (1.0 + step(0.7, height) * 0.12);
    vec3 ground = mix(low, high, Above(0.57, height));
    if (_LineColor.a > 0.0)
        ground = mix(_LineColor.rgb, ground, Above(0.05 * _LineColor.a, abs(height - 0.57)));

    vec3 edge = v_ground * 0.8;
    vec3 trail = _TrailColor.rgb * (0.93 + step(1.75, toTrail) * 0.07);
    return vec4(light.rgb * mix(mix(trail, edge, Above(2.7, toTrail)), ground, Above(2.92, toTrail)), light.a);
}
#endif
#include "surface.glsl"
