// For shaders that redraw a whole picture (Rendering::Blit): supplies the vertex shader, v_uv and _MainTex.
VARYING vec2 v_uv;

#ifdef VERTEX
void main() {
    v_uv = a_uv;
    gl_Position = vec4(a_position, 1);
}
#else
uniform sampler2D _MainTex;
uniform vec4 _MainTex_TexelSize; // One texel's width and height, then the picture's in texels.
#endif
