// Noise from 0 to 1 that is linear over triangles, which gives its patches straight edges like the rest of the world.
float Hash(vec2 cell) {
    return fract(sin(dot(mod(cell, 97.0), vec2(12.9898, 78.233))) * 437.585);
}

float Facets(vec2 place) {
    vec2 cell = floor(place);
    vec2 f = fract(place);
    vec2 corner = f.x > f.y ? vec2(1, 0) : vec2(0, 1);
    return Hash(cell) * (1.0 - max(f.x, f.y)) + Hash(cell + corner) * abs(f.x - f.y) + Hash(cell + 1.0) * min(f.x, f.y);
}
