// A surface with sparks crawling over it, for the thunder hammer's runes.
#define PIXEL_HOOK
#ifndef VERTEX
uniform float UnscaledTime;

vec4 Pixel(vec4 color, vec3 local, vec3 world) {
    float wave = sin(dot(local, vec3(9, 17, 13)) - UnscaledTime * 9.0 + sin(local.z * 31.0 + UnscaledTime * 23.0));
    return vec4(mix(color.rgb, vec3(1), smoothstep(0.4, 1.0, wave) * 0.85), color.a);
}
#endif
#include "surface.glsl"
