// Colour times texture, fogged but not lit. The keywords SOFT_LINE and SOFT_DISC fade it towards its edges.
VARYING vec4 v_color;
VARYING vec3 v_uvAndFog;

#ifdef VERTEX
void main() {
    Vertex v = ReadVertex();
    v_color = vec4(mix(v.color.rgb, vec3(1), v.flash), v.color.a * (1.0 - v.dissolve));
    v_uvAndFog = vec3(v.uv, FogAt(v.world));
    gl_Position = ToClip(v.world);
}
#else
uniform sampler2D _MainTex;
uniform float _Core; // How white the middle of a soft line or disc burns.

void main() {
    vec4 color = v_color;
#ifdef TEXTURED
    color *= texture(_MainTex, v_uvAndFog.xy);
#endif
#if defined(SOFT_LINE) || defined(SOFT_DISC)
#ifdef SOFT_LINE
    float edge = abs(v_uvAndFog.y * 2.0 - 1.0);
#else
    float edge = length(v_uvAndFog.xy * 2.0 - 1.0);
#endif
    color.rgb = mix(color.rgb, vec3(1), _Core * (1.0 - smoothstep(0.1, 0.4, edge)));
    color.a *= 1.0 - smoothstep(0.35, 1.0, edge);
#endif
#ifdef _ALPHATEST_ON
    if (color.a < 0.5)
        discard;
#endif
    float fog = clamp(v_uvAndFog.z, 0.0, 1.0);
#ifdef ADDITIVE
    o_color = vec4(color.rgb, color.a * (1.0 - fog));
#else
    o_color = vec4(mix(color.rgb, u_fogColor.rgb, fog), color.a);
#endif
}
#endif
