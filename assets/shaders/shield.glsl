// The bubble round a shielded player: a bright rim, with bands of light rising along it, and nothing before the player.
// As _DespawnFactor goes to 1 it swells and breaks up.
VARYING vec3 v_at;
VARYING float v_facing;
flat VARYING vec4 v_color;
uniform float _DespawnFactor;

#ifdef VERTEX
void main() {
    Vertex v = ReadVertex();
    v_at = v.local;
    v_color = v.color;
    v_facing = dot(normalize(v.local), normalize(u_eye.xyz - v.world * u_eye.w));
    gl_Position = ToClip(v.world + v.normal * _DespawnFactor * 0.5);
}
#else
void main() {
    float rim = pow(1.0 - clamp(v_facing, 0.0, 1.0), 2.4);
    float band = smoothstep(0.8, 1.0, sin(v_at.y * 14.0 - u_time.x * 4.0));
    float alpha = rim * (1.3 + band) * (1.0 - _DespawnFactor);
    o_color = vec4(mix(v_color.rgb, vec3(1), max(rim, _DespawnFactor)), min(alpha, 0.9));
}
#endif
