// Covers the screen from its corners inward, leaving a shrinking round hole.
#include "canvas.glsl"

#ifndef VERTEX
uniform float _Progress;

void main() {
    float pixel = fwidth(v_place.x);
    float radius = mix(length(v_place.zw) + pixel, -pixel, _Progress);
    o_color = FlatColor() * clamp((length(v_place.xy) - radius) / pixel, 0.0, 1.0);
}
#endif
