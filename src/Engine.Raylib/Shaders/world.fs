#include light.glsl
in vec3 place;
in vec3 normal;
in vec2 uv;
in vec4 color;
#ifdef CORNERS
in vec3 still;
in vec3 sunny;
in vec3 air;
in vec3 shadeAt;
#endif
uniform float uGloss;
uniform float uDissolve;
uniform float uLeafy;
uniform float uUseTexture;
uniform sampler2D uTexture;
uniform mat4 uToBodies;    // from the world into the smaller shadow map of entities
uniform sampler2D uShade;
uniform sampler2D uBodies;
uniform vec2 uShadeSizes;  // width of both shadow maps in pixels
#ifdef FIRE
in vec3 firelight;
#endif
uniform vec4 uFocus;       // position of the hero; w is 0 for meshes that can't hide him, else the part to draw (enum Share)
uniform mat4 uHouse;       // from the world into a box from -1 to 1 around the house at the camera
uniform float uHouseGone;  // how far that house has faded, 0 to 1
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

// Shadows fade out towards the edge of the map; beyond it there are none.
float lightIn(sampler2D map, vec3 at, float bias, float size, float fades) {
    vec2 edge = abs(at.xy - 0.5);
    return mix(lightIn(map, at, bias, size), 1.0, smoothstep(fades, 0.495, max(edge.x, edge.y)));
}

float sunlight(vec3 n) {
#ifdef CORNERS
    return lightIn(uShade, shadeAt, 0.0005, uShadeSizes.x, 0.40);
#else
    if (uShades < 0.5) return 1.0;
    float light = lightIn(uShade, inShade(place, n), 0.0005, uShadeSizes.x, 0.40);
#if !defined(AWAY) && !defined(LEAVES)
    vec3 near = (uToBodies * vec4(place + n * 0.07, 1.0)).xyz;
    if (light > 0.0) light = min(light, lightIn(uBodies, near, 0.0008, uShadeSizes.y, 0.38));
#endif
    return light;
#endif
}

// Radius around the line to the hero in which meshes fade, and in which they are most transparent. Larger for a tree's crown, which fades
// as a whole.
#ifdef LEAVES
const vec2 gap = vec2(4.0, 2.4);
#else
const vec2 gap = vec2(2.2, 1.2);
#endif

// Opacity of a pixel between the camera and the hero (x), and of one close to the camera (y).
vec2 leftOf(vec3 toEye, float away) {
    vec3 line = uFocus.xyz - uEye;
    float length = length(line), along = max(0.1, -dot(toEye, line) / length);
    // Measure on the screen, so that pixels at the same place fade alike at any distance. Otherwise one wall of a house would show its edge
    // in front of the other.
    float beside = sqrt(max(0.0, away * away - along * along)) * length / along;
    float hidden = smoothstep(gap.x, gap.y, beside) * smoothstep(length - 0.6, length - 1.4, along);
    vec3 within = abs((uHouse * vec4(place, 1.0)).xyz);
    float house = uHouseGone * smoothstep(1.0, 0.95, max(within.x, max(within.y, within.z)));
    float near = smoothstep(min(5.6, length * 0.6), min(6.8, length * 0.75), away);
#ifndef LEAVES
    // A wall beside the line to the hero stays opaque; otherwise the floors of the house would be visible through it.
    float aside = sqrt(max(0.0, away * away - along * along));
    near = mix(near, smoothstep(1.2, 2.2, away), smoothstep(1.6, 2.4, aside));
#endif
    return vec2(1.0 - hidden * 0.85, near * (1.0 - house));
}

void main() {
    float left = 1.0;
    vec3 toEye = uEye - place;
    float away = length(toEye);
    vec3 n = normalize(normal);
#ifdef GROUND
    // Alpha is the density of grass: strokes are drawn on grass, pebbles on bare ground.
    vec4 base = vec4(color.rgb, 0.8);
#ifdef MAPPED
    vec3 light = texture(uTexture, uv).rgb * 2.0;
    base.rgb *= light * light;
#else
    if (uUseTexture > 0.5) { base = texture(uTexture, uv); base.rgb *= base.rgb; }
#endif
    // Steep ground is rock, drawn in layers with dark gaps.
    bool rock = n.y < 0.78;
    vec4 grain = texture(uGrain, rock ? vec2(place.x + place.z, place.y * 18.0) * 0.012 : place.xz * 0.16);
    base.rgb *= rock
        ? 0.49 + grain.r * 0.5 + clamp(grain.r * 1.7 - 0.578, 0.0, 0.34)
        : 0.86 + grain.r * 0.28 + mix((grain.b - 0.5) * 0.8, (grain.g - 0.5) * 1.1, base.a);
    base.a = 1.0;
#elif defined(GRASS)
    vec4 base = vec4(color.rgb, 1.0);
#else
#ifndef FIRM
    // 1 draws the opaque pixels together with all other meshes; 2 the see-through ones, after everything behind them; 3 those that fade
    // close to the camera.
    if (uFocus.w > 0.5) {
        vec2 parts = leftOf(toEye, away);
        left = parts.x * parts.y;
        bool fades = parts.y < 0.996;
        if (uFocus.w < 1.5 ? left < 0.996 : uFocus.w < 2.5 ? fades || left >= 0.996 : !fades || left < 0.004) discard;
    }
#endif
#ifdef LEAVES
    // Noise that looks like many small leaves, some of them brighter.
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
#ifdef CORNERS
#if defined(GROUND) || defined(LEAVES)
    vec3 lit = base.rgb * (still + sunny * sunlight(n)) + air;
#else
    vec3 lit = still + sunny * sunlight(n);
#endif
    result = vec4(finish(lit), left);
#else
    vec3 view = toEye / away;
    float sun = sunOn(n);
    if (sun > 0.01) sun *= sunlight(n);
    vec3 lit = base.rgb * (ambientOn(n) + uSun * sun * 1.25);
    // In meshes without a texture, the x texture coordinate is the strength of the glow.
#ifdef PLAIN
    lit += ownLight(base.rgb, n, view, uGlow + uv.x);
#elif !defined(GROUND) && !defined(GRASS) && !defined(LEAVES)
    lit += ownLight(base.rgb, n, view, uGlow + (uUseTexture > 0.5 ? 0.0 : uv.x));
    if (uGloss > 0.0) lit += uSun * pow(max(dot(n, normalize(uSunWay + view)), 0.0), 40.0) * uGloss;
#endif
#ifdef FIRE
    lit += (base.rgb + 0.03) * firelight;
#endif
    result = vec4(finish(fogged(lit, away, view)), base.a * left);
#endif
}
