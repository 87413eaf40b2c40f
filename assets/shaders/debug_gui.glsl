// The debug GUI's triangles: colour times texture.
VARYING vec4 v_color;
VARYING vec2 v_uv;

#ifdef VERTEX
void main() {
    Vertex v = ReadVertex();
    v_color = v.color;
    v_uv = v.uv;
    gl_Position = ToClip(v.world);
}
#else
uniform sampler2D _MainTex;

void main() {
    o_color = v_color * texture(_MainTex, v_uv);
}
#endif
