in vec3 place;
in vec3 normal;
in vec2 uv;
in vec4 color;
uniform vec4 uTint;
out vec4 result;

void main() {
    vec2 p = place.xz;
    float a = noise(p * 0.55 + vec2(uTime * 0.32, uTime * 0.2)), b = noise(p * 0.9 - vec2(uTime * 0.25, -uTime * 0.3));
    vec3 n = normalize(vec3((a - 0.5) * 0.5, 1.0, (b - 0.5) * 0.5));
    vec3 view = normalize(uEye - place);
    float mirror = 0.06 + 0.85 * pow(1.0 - max(dot(n, view), 0.0), 4.0);
    vec3 deep = pow(uTint.rgb, vec3(2.2));
    // The colour's alpha tells how deep it is here; shallow water shows the ground and foams at the edge.
    float depth = color.a;
    vec3 water = mix(deep * 2.1 + vec3(0.02, 0.06, 0.05), deep, depth) * (uAmbient + uSun * 0.55);
    vec3 lit = mix(water, skyColor(reflect(-view, n)), mirror);
    lit += uSun * pow(max(dot(n, normalize(uSunWay + view)), 0.0), 220.0) * 1.6;
    float foam = smoothstep(0.16, 0.02, depth + (a - 0.5) * 0.12 + sin(uTime * 0.9 + p.x * 0.5) * 0.02);
    lit = mix(lit, vec3(0.85, 0.92, 0.95), foam * 0.75);
    result = vec4(finish(fogged(lit, place)), mix(0.45, uTint.a, smoothstep(0.0, 0.5, depth + foam)));
}
