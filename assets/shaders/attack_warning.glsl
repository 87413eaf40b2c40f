// The floor that an attack will cover, on models/zombies/parts/lane: an outline that fills from the attacker outward.
VARYING vec2 v_at;
flat VARYING vec4 v_color;
flat VARYING float v_fill;

#ifdef VERTEX
void main() {
    Vertex v = ReadVertex();
    v_at = v.local.xz;
    v_color = v.color;
    v_fill = v.progress;
    gl_Position = ToClip(v.world);
}
#else
uniform float _NearWidth; // = 1
uniform float _Aspect; // = 1
uniform float _Edge; // = 0.09

void main() {
    // In units of the far end's width. A _NearWidth of 0 makes it a wedge.
    float inside = min(mix(_NearWidth, 1.0, v_at.y) * 0.5 - abs(v_at.x), (1.0 - v_at.y) * _Aspect);
    float pixel = fwidth(inside);
    float edge = clamp((_Edge - inside) / pixel + 0.5, 0.0, 1.0);
    float alpha = max(v_at.y < v_fill ? 0.6 : 0.22, edge * 0.9);
    o_color = vec4(v_color.rgb, alpha * clamp(inside / pixel, 0.0, 1.0) * smoothstep(0.0, 0.12, v_fill));
}
#endif
