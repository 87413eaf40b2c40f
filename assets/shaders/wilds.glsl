// Open ground with lighter and darker patches. They lie in world space, so the mesh can move along unnoticed.
#define PIXEL_HOOK
#ifdef FRAGMENT
#include "facets.glsl"

vec4 Pixel(vec4 color, vec3 local, vec3 world) {
    float height = Facets(mat2(0.28, 0.11, -0.2, 0.26) * world.xz);
    float shade = step(0.58, height) * 0.11 + step(0.74, height) * 0.07 - step(height, 0.32) * 0.09;
    // Darker than its theme, so that under the strong sun of a run it is the figures that are bright.
    return vec4(color.rgb * 0.82 * (1.0 + shade), color.a);
}
#endif
#include "surface.glsl"
