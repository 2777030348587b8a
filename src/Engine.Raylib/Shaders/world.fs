in vec3 place;
in vec3 normal;
in vec2 uv;
in vec4 color;
uniform vec4 uTint;
uniform vec4 uFlash;       // colour added, and how much of it
uniform float uRim;
uniform float uGloss;
uniform float uGlow;
uniform float uDissolve;
uniform float uGround;     // paints fine grain on terrain
uniform float uUseTexture;
uniform float uSway;
uniform sampler2D uTexture;
out vec4 result;

void main() {
    vec4 base = vec4(pow(color.rgb, vec3(2.2)), uSway > 0.0 ? 1.0 : color.a);
    if (uUseTexture > 0.5) { vec4 t = texture(uTexture, uv); base *= vec4(pow(t.rgb, vec3(2.2)), t.a); }
    base *= vec4(pow(uTint.rgb, vec3(2.2)), uTint.a);
    if (uDissolve > 0.0) {
        float grain = noise(place.xy * 9.0 + place.z * 7.0);
        if (grain < uDissolve) discard;
        base.rgb += uSun * smoothstep(uDissolve + 0.12, uDissolve, grain) * vec3(1.6, 0.7, 0.2);
    }
    if (uGround > 0.0) {
        float grain = noise(place.xz * 2.3) * 0.6 + noise(place.xz * 0.37) * 0.9;
        base.rgb *= 0.84 + grain * 0.22;
    }
    vec3 n = normalize(normal);
    vec3 view = normalize(uEye - place);
    float facing = dot(n, uSunWay);
    // Light wraps a little round bodies, so that shade has shape.
    float sun = clamp(facing * 0.82 + 0.18, 0.0, 1.0);
    sun = sun * sun * (1.6 - 0.6 * sun);
    vec3 ambient = uAmbient * mix(vec3(0.62, 0.58, 0.52), vec3(1.0, 1.04, 1.1), n.y * 0.5 + 0.5);
    vec3 lit = base.rgb * (ambient + uSun * sun * 1.25);
    float edge = pow(1.0 - max(dot(n, view), 0.0), 3.0);
    lit += (uSkyHorizon * 0.55 + uSun * 0.25) * edge * uRim * (0.35 + 0.65 * max(n.y, 0.0));
    if (uGloss > 0.0) lit += uSun * pow(max(dot(n, normalize(uSunWay + view)), 0.0), 40.0) * uGloss;
    lit += base.rgb * uGlow;
    lit = mix(lit, uFlash.rgb, uFlash.a);
    result = vec4(finish(fogged(lit, place)), base.a);
}
