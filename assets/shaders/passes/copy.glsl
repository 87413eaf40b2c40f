#include "picture.glsl"

#ifdef FRAGMENT
uniform float _Gain; // = 1

void main() {
#ifdef SAME_SIZE
    // Costs a software driver two thirds of a filtered look.
    vec4 color = texelFetch(_MainTex, ivec2(v_uv * _MainTex_TexelSize.zw), 0);
#else
    vec4 color = texture(_MainTex, v_uv);
#endif
    o_color = vec4(color.rgb * _Gain, color.a);
}
#endif
