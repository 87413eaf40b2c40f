// Plates of dark crust, in the material's colour, adrift on lava that swells and sinks.
#define PIXEL_HOOK

#ifdef FRAGMENT
#include "facets.glsl"

vec4 Pixel(vec4 color, vec3 local, vec3 world) {
    float height = Facets(mat2(0.44, 0.17, -0.3, 0.4) * world.xz) + 0.02 * sin(u_time.x * 1.3 + world.z * 0.5 + world.x * 0.3);
    vec4 under = clamp((vec4(0.6, 0.53, 0.39, 0.22) - height) / max(fwidth(height), 1e-4), 0.0, 1.0);
    vec3 shown = mix(color.rgb, vec3(0.52, 0.13, 0.16), under.x);
    shown = mix(shown, vec3(0.9, 0.27, 0.11), under.y);
    shown = mix(shown, vec3(1.0, 0.48, 0.12), under.z);
    return vec4(mix(shown, vec3(1.0, 0.74, 0.22), under.w), color.a);
}
#endif

#include "surface.glsl"
