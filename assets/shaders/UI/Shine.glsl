// Makes a canvas element catch the light: the whole of it glows, then a slanted bar sweeps across.
#include "canvas.glsl"

#ifndef VERTEX
uniform float _OverallShinePercent;
uniform float _ShineBarPercent;

void main() {
    vec4 color = ElementColor();
    vec2 uv = RectUv();
    float glow = 0.35 * sin(clamp(_OverallShinePercent, 0.0, 1.0) * 3.14159);
    float bar = 0.6 * (1.0 - smoothstep(0.07, 0.12, abs(uv.x - 0.3 * uv.y - mix(-0.45, 1.15, _ShineBarPercent))));
    o_color = vec4(mix(color.rgb, color.aaa, max(glow, bar)), color.a);
}
#endif
