in vec3 place;
in vec4 color;             // alpha is the density of the haze in front of it
out vec4 result;

void main() {
    vec3 way = normalize(place - uEye);
    vec3 lit = color.rgb * (uAmbient * 1.1 + uSun);
    result = vec4(finish(mix(lit, veiled(skyColor(way), way.y), max(color.a, veil() * 0.97))), 1.0);
}
