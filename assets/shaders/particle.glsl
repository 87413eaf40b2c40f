// Every flat particle, premultiplied so that glowing and covering ones share a draw. ParticleAtlas explains _MainTex.
VARYING vec4 v_color;
VARYING vec2 v_uv;
VARYING vec4 v_style; // Whether it is an icon, erosion, glow, fog.

#ifdef VERTEX
void main() {
    Vertex v = ReadVertex();
    v_color = v.color;
    v_uv = v.uv;
    v_style = vec4(a_data0.xyz, clamp(FogAt(v.world), 0.0, 1.0));
    gl_Position = ToClip(v.world);
    // Only its depth moves towards the viewer, by a_data0.w.
    vec4 front = ToClip(v.world + normalize(u_eye.xyz - v.world * u_eye.w) * a_data0.w);
    gl_Position.z = max(front.z / max(front.w, 1e-4), -0.999) * gl_Position.w;
}
#else
uniform sampler2D _MainTex;

void main() {
    vec4 texel = texture(_MainTex, v_uv);
    float depth = texel.r * 2.0 - 1.0;
    float solid = clamp((depth - v_style.y) / max(fwidth(depth), 0.004) + 0.5, 0.0, 1.0) * step(0.004, texel.r);
    float cover = max(solid, texel.b * (1.0 - v_style.y));
    vec4 shape = vec4(mix(v_color.rgb * texel.g, vec3(1), texel.a), 1) * cover;
    vec4 color = mix(shape, texel * vec4(v_color.rgb, 1), v_style.x) * v_color.a;
    color.a *= 1.0 - v_style.z;
    o_color = vec4(mix(color.rgb, u_fogColor.rgb * color.a, v_style.w), color.a);
}
#endif
