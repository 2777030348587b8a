// What shines on a thing. It is worked out at the corners, and pixels only mix it, where nobody sees a difference: not where
// a texture makes neighbouring pixels differ, nor on bodies.
#if defined(LEAVES) || defined(AWAY) && !defined(BODY) && (defined(PLAIN) || defined(GROUND) || defined(GRASS))
#define CORNERS
#endif

uniform vec4 uTint;
uniform vec4 uFlash;       // colour added
uniform float uRim;
uniform float uGlow;
uniform mat4 uToShade;     // into the map of what stands still
uniform float uShades;     // 0 without shadows

// Light wraps a little round bodies, so that shade has shape.
float sunOn(vec3 n) {
    float sun = clamp(dot(n, uSunWay) * 0.82 + 0.18, 0.0, 1.0);
    return sun * sun * (1.6 - 0.6 * sun);
}

vec3 ambientOn(vec3 n) { return uAmbient * mix(vec3(0.62, 0.58, 0.52), vec3(1.0, 1.04, 1.1), n.y * 0.5 + 0.5); }

// Light that runs round a thing, what glows by itself, and the flash of a blow: a body that is struck lights up in its own colours.
vec3 ownLight(vec3 base, vec3 n, vec3 view, float glow) {
    float edge = 1.0 - max(dot(n, view), 0.0);
    edge *= edge * edge;
    return (uSkyHorizon * 0.55 + uSun * 0.25) * (edge * uRim * (0.35 + 0.65 * max(n.y, 0.0)))
        + base * glow
        + uFlash.rgb * (base * 0.9 + 0.04 + 0.25 * edge);
}

// Shadows begin a little before a face, or it would lie in its own.
vec3 inShade(vec3 place, vec3 n) { return (uToShade * vec4(place + n * 0.07, 1.0)).xyz; }
