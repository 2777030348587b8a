in vec3 place;
in vec3 normal;
in vec2 uv;
in vec4 color;
uniform vec4 uTint;
out vec4 result;

void main() {
    vec3 toEye = uEye - place;
    float away = length(toEye);
    vec3 view = toEye / away;
    vec2 p = place.xz;
    float a = noise(p * 1.1 + vec2(uTime * 0.5, uTime * 0.32)), b = noise(p.yx * 1.9 - vec2(uTime * 0.42, uTime * -0.5));
    // Waves become flatter with distance.
    float calm = 1.0 / (1.0 + away * 0.035);
    vec2 slope = vec2(a - 0.5, b - 0.5);
    vec3 n = normalize(vec3(slope.x * 0.5 * calm, 1.0, slope.y * 0.5 * calm));
    float edge = 1.0 - max(dot(n, view), 0.0);
    float mirror = 0.04 + 0.72 * edge * edge * edge * edge;
    // The vertex colour's alpha is the depth of the water. The ground is visible through shallow water only.
    float depth = color.a;
    vec3 water = mix(vec3(0.10, 0.30, 0.28), uTint.rgb, smoothstep(0.05, 0.75, depth)) * (uAmbient + uSun * 0.5) * (0.86 + 0.3 * a);
#ifdef DULL
    vec3 lit = mix(water, uSkyHorizon, mirror);
#else
    // Reflections near the horizon are dark, like woods and hills.
    vec3 up = reflect(-view, n);
    vec3 shore = vec3(0.09, 0.15, 0.10) * (uAmbient + uSun * 0.6);
    vec3 lit = mix(water, mix(mix(shore, uSkyHorizon, 0.35), skyColor(up), smoothstep(0.06, 0.2, up.y + slope.y * 0.12)), mirror);
    // Fine ripples split the sun's reflection into many small ones.
    vec2 tilt = slope * 0.5 + (texture(uGrain, p * 0.6 + vec2(uTime * 0.05, uTime * -0.04)).rg - 0.5) * 0.72;
    float glint = max(dot(normalize(vec3(tilt.x, 1.0, tilt.y)), normalize(uSunWay + view)), 0.0);
    lit += uSun * pow(glint, 230.0) * 1.1;
#endif
    // Foam at the shore, and a line of foam that moves towards it.
    float wave = fract(depth * 7.0 + uTime * 0.11 + a * 0.25);
    float foam = smoothstep(0.075, 0.03, depth + (b - 0.5) * 0.07) + smoothstep(0.9, 0.98, wave) * smoothstep(0.2, 0.07, depth) * step(0.42, b) * 0.7;
    foam = min(foam, 1.0);
    lit = mix(lit, vec3(0.78, 0.86, 0.88) * (uAmbient + uSun * 0.62), foam * 0.75);
    result = vec4(finish(fogged(lit, away, view)), max(mix(0.25, 0.93, smoothstep(0.02, 0.4, depth)), foam * 0.7) * smoothstep(0.0, 0.02, depth));
}
