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
    float a = noise(p * 1.1 + vec2(uTime * 0.5, uTime * 0.32)), b = noise(p.yx * 1.7 - vec2(uTime * 0.42, uTime * -0.5));
    // Far waves melt into one another.
    vec3 n = normalize(vec3((a - 0.5) * 0.55, 1.0 + away * 0.05, (b - 0.5) * 0.55));
    float edge = 1.0 - max(dot(n, view), 0.0);
    float mirror = 0.05 + 0.6 * edge * edge * edge * edge;
    vec3 deep = uTint.rgb;
    // The colour's alpha tells how deep it is here; shallow water shows the ground and foams at the edge.
    float depth = color.a;
    vec3 water = mix(deep * 2.1 + vec3(0.02, 0.06, 0.05), deep, depth) * (uAmbient + uSun * 0.55) * (0.9 + 0.25 * a);
    vec3 lit = mix(water, skyColor(reflect(-view, n)), mirror);
    float glint = max(dot(normalize(vec3((a - 0.5) * 0.5, 1.0, (b - 0.5) * 0.5)), normalize(uSunWay + view)), 0.0);
    lit += uSun * pow(glint, 260.0) * 0.9;
    float foam = smoothstep(0.15, 0.03, depth + (b - 0.5) * 0.16 + sin(uTime * 0.9 + p.x * 0.5) * 0.015);
    lit = mix(lit, vec3(0.75, 0.84, 0.88) * (uAmbient + uSun * 0.6), foam * 0.7);
    result = vec4(finish(fogged(lit, away, view)), mix(0.4, uTint.a, smoothstep(0.0, 0.5, depth + foam * 0.5)));
}
