// The colour of one face in the shade, and what the sun adds to it.
struct Lighting {
    vec3 shade;
    vec3 sun;
};

Lighting Light(vec3 albedo, vec3 world, vec3 normal, float shine, float glow) {
    float facing = max(dot(normal, u_toSun.xyz), 0.0);
    vec3 shade = albedo * mix(u_ambientGround.rgb, u_ambientSky.rgb, normal.y * 0.5 + 0.5);
    vec3 sun = albedo * u_sunColor.rgb * facing;

    // Metal mirrors a made-up sky of light and dark bands, which sweep over it as it turns.
    vec3 mirrored = reflect(normalize(world * u_eye.w - u_eye.xyz), normal);
    float band = abs(fract(dot(mirrored, vec3(0.55, 0.7, 0.35)) + 0.2) * 2.0 - 1.0);
    float glint = max(dot(mirrored, u_toSun.xyz), 0.0);
    glint *= glint;
    glint *= glint;
    shade += shine * (albedo * (0.42 * band - 0.02) + 0.16 * band * band * band);
    sun += shine * 0.7 * glint * glint * u_sunColor.rgb;

    return Lighting(mix(shade, albedo * 1.15, glow), sun * (1.0 - glow));
}

vec3 ShadowCoordinate(vec3 world, vec3 normal) {
    return (u_worldToShadow * vec4(world + normal * u_toSun.w, 1)).xyz;
}
