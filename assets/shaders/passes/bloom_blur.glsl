// Four taps that each average four texels, for going down and up the bloom's pyramid.
#include "picture.glsl"

#ifdef FRAGMENT
uniform float _Threshold;

vec3 Tap(float x, float y) {
    vec3 color = texture(_MainTex, v_uv + vec2(x, y) * _MainTex_TexelSize.xy).rgb;
#ifdef BRIGHT_ONLY
    color *= smoothstep(_Threshold, 1.001, max(color.r, max(color.g, color.b)));
#endif
    return color;
}

void main() {
    // Going up, this alpha mixes the wider blur into the narrower one.
    o_color = vec4((Tap(-1.0, -1.0) + Tap(1.0, -1.0) + Tap(-1.0, 1.0) + Tap(1.0, 1.0)) * 0.25, 0.6);
}
#endif
