in vec3 place;
in vec3 normal;
in vec2 uv;
in vec4 color;
uniform vec4 uTint;
uniform vec4 uFlash;       // colour added
uniform float uRim;
uniform float uGloss;
uniform float uGlow;
uniform float uDissolve;
uniform float uLeafy;
uniform float uUseTexture;
uniform sampler2D uTexture;
uniform mat4 uToShade;     // into the map of what stands still
uniform mat4 uToBodies;    // into the smaller one of what moves
uniform sampler2D uShade;
uniform sampler2D uBodies;
uniform float uShades;     // 0 without shadows
uniform vec2 uShadeSizes;  // of both maps, in pixels
#ifdef FIRE
in vec3 firelight;
#endif
uniform vec4 uFocus;       // what must stay in sight, and whether this may hide it
out vec4 result;

float lightIn(sampler2D map, vec3 at, float bias, float size) {
    vec2 f = fract(at.xy * size - 0.5);
#ifdef GL_ARB_texture_gather
    vec4 lit = step(at.z - bias, textureGather(map, at.xy)).wzxy;
#else
    ivec2 i = ivec2(at.xy * size - 0.5);
    vec4 lit = step(at.z - bias, vec4(texelFetch(map, i, 0).r, texelFetch(map, i + ivec2(1, 0), 0).r, texelFetch(map, i + ivec2(0, 1), 0).r, texelFetch(map, i + ivec2(1, 1), 0).r));
#endif
    lit.xy = mix(lit.xz, lit.yw, f.x);
    return mix(lit.x, lit.y, f.y);
}

float sunlight(vec3 n) {
    if (uShades < 0.5) return 1.0;
    vec3 from = place + n * 0.07;
    vec3 at = (uToShade * vec4(from, 1.0)).xyz;
    float light = 1.0;
    vec2 edge = abs(at.xy - 0.5);
    if (max(edge.x, edge.y) < 0.495) light = mix(lightIn(uShade, at, 0.0005, uShadeSizes.x), 1.0, smoothstep(0.40, 0.495, max(edge.x, edge.y)));
#if !defined(AWAY) && !defined(LEAVES)
    vec3 near = (uToBodies * vec4(from, 1.0)).xyz;
    edge = abs(near.xy - 0.5);
    if (light > 0.0 && max(edge.x, edge.y) < 0.495) light = min(light, mix(lightIn(uBodies, near, 0.0008, uShadeSizes.y), 1.0, smoothstep(0.38, 0.495, max(edge.x, edge.y))));
#endif
    return light;
}

// How far beside the view to the hero things are still in the way: a tree's crown goes as a whole.
#ifdef LEAVES
const vec2 gap = vec2(4.0, 2.4);
#else
const vec2 gap = vec2(1.5, 0.7);
#endif

// Dots instead of a clear shine: what stands in the way needs no sorting.
void clearTheView(vec3 toEye, float away) {
    vec3 line = uFocus.xyz - uEye;
    float length = length(line), along = -dot(toEye, line) / length;
    float beside = sqrt(max(0.0, away * away - along * along));
    float hidden = smoothstep(gap.x, gap.y, beside) * smoothstep(length - 0.6, length - 1.4, along);
    // A trace of it is left, but nothing of what stands right before the eye. From close by that isn't the house before the hero.
    hidden = max(hidden * 0.85, smoothstep(min(8.0, length), min(5.0, length * 0.6), away) * 1.01);
    if (hidden > fract(52.9829 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584))))) discard;
}

void main() {
    vec3 toEye = uEye - place;
    float away = length(toEye);
    vec3 n = normalize(normal);
#ifdef GROUND
    // Strokes lie on the grass, pebbles where it is bare; alpha tells which.
    vec4 base = vec4(color.rgb, 0.8);
    if (uUseTexture > 0.5) { base = texture(uTexture, uv); base.rgb *= base.rgb; }
    // Rock lies in layers, and shows them from its side.
    bool rock = n.y < 0.78;
    vec4 grain = texture(uGrain, rock ? vec2(abs(n.x) > abs(n.z) ? place.z : place.x, place.y * 3.5) * 0.05 : place.xz * 0.16);
    base.rgb *= 0.86 + grain.r * 0.28 + mix(rock ? (grain.r - 0.5) * 0.9 : (grain.b - 0.5) * 0.8, (grain.g - 0.5) * 1.1, base.a);
    base.a = 1.0;
#elif defined(GRASS)
    vec4 base = vec4(color.rgb, 1.0);
#else
#ifndef FIRM
    if (uFocus.w > 0.5) clearTheView(toEye, away);
#endif
#ifdef LEAVES
    // Many small leaves, some of them in the light.
    vec4 grain = texture(uGrain, (place.xz + place.y * vec2(0.83, -0.71)) * 0.31);
    vec4 base = vec4(color.rgb * mix(1.0, 0.5 + grain.r * 0.55 + grain.b * 0.5, uLeafy), 1.0);
#else
    vec4 base = vec4(color.rgb, color.a) * uTint;
#ifndef PLAIN
    if (uUseTexture > 0.5) { vec4 t = texture(uTexture, uv); base *= vec4(t.rgb * t.rgb, t.a); }
    if (uDissolve > 0.0) {
        float grain = noise(place.xy * 9.0 + place.z * 7.0);
        if (grain < uDissolve) discard;
        base.rgb += uSun * smoothstep(uDissolve + 0.12, uDissolve, grain) * vec3(1.6, 0.7, 0.2);
    }
#endif
#endif
#endif
    vec3 view = toEye / away;
    // Light wraps a little round bodies, so that shade has shape.
    float sun = clamp(dot(n, uSunWay) * 0.82 + 0.18, 0.0, 1.0);
    sun = sun * sun * (1.6 - 0.6 * sun);
    if (sun > 0.01) sun *= sunlight(n);
    vec3 ambient = uAmbient * mix(vec3(0.62, 0.58, 0.52), vec3(1.0, 1.04, 1.1), n.y * 0.5 + 0.5);
    vec3 lit = base.rgb * (ambient + uSun * sun * 1.25);
#if !defined(GROUND) && !defined(GRASS) && !defined(LEAVES)
    float edge = 1.0 - max(dot(n, view), 0.0);
    lit += (uSkyHorizon * 0.55 + uSun * 0.25) * (edge * edge * edge * uRim * (0.35 + 0.65 * max(n.y, 0.0)));
    // Without a texture, its place says what glows by itself.
#ifdef PLAIN
    lit += base.rgb * (uGlow + uv.x);
#else
    if (uGloss > 0.0) lit += uSun * pow(max(dot(n, normalize(uSunWay + view)), 0.0), 40.0) * uGloss;
    lit += base.rgb * (uGlow + (uUseTexture > 0.5 ? 0.0 : uv.x));
#endif
#ifdef FIRE
    lit += (base.rgb + 0.03) * firelight;
#endif
    // A body that is struck lights up in its own colours.
    lit += uFlash.rgb * (base.rgb * 0.9 + 0.04 + 0.25 * edge * edge * edge);
#endif
    result = vec4(finish(fogged(lit, away, view)), base.a);
}
