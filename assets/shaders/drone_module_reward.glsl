// The face of a drone module's chip: its picture over turning rays, with a glint now and then.
VARYING vec2 v_uv;

#ifdef VERTEX
void main() {
    Vertex v = ReadVertex();
    v_uv = v.uv;
    gl_Position = ToClip(v.world);
}
#else
uniform sampler2D _Icon;
uniform vec4 _Ground; // = 1 1 1 1
uniform float _UnscaledTime;

void main() {
    vec2 fromMiddle = v_uv - 0.5;
    float rays = smoothstep(-0.15, 0.15, sin(atan(fromMiddle.y, fromMiddle.x + 1e-5) * 8.0 + _UnscaledTime * 2.0));
    float light = 1.0 - smoothstep(0.0, 0.7, length(fromMiddle));
    vec3 color = mix(_Ground.rgb, vec3(1), light * (0.35 + 0.3 * rays));

    vec4 icon = texture(_Icon, v_uv); // Premultiplied.
    color = color * (1.0 - icon.a) + icon.rgb;

    float glint = 1.0 - smoothstep(0.0, 0.12, abs(v_uv.x + v_uv.y * 0.5 + 1.0 - fract(_UnscaledTime * 0.35) * 6.0));
    o_color = vec4(mix(color, vec3(1), glint * 0.55), 1);
}
#endif
