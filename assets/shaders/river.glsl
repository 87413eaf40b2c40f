// Water with pale ripples that drift along X.
#define PIXEL_HOOK

#ifdef FRAGMENT
vec4 Pixel(vec4 color, vec3 local, vec3 world) {
    float row = world.z * 1.3 + 0.25 * sin(world.x * 1.1 + u_time.x);
    float dash = fract(world.x * 0.22 - u_time.x * 0.16 + floor(row) * 0.618);
    float ripple = 1.0 - smoothstep(0.0, 0.02, abs(fract(row) - 0.5) - (0.25 - abs(dash - 0.5)) * 0.45 + 0.02);
    return vec4(color.rgb + ripple * 0.16, color.a);
}
#endif

#include "surface.glsl"
