// Light on a mesh. Where the result looks the same, it is computed for each vertex instead of each pixel (CORNERS).
// That isn't the case for textured meshes and entities.
#if defined(LEAVES) || defined(AWAY) && !defined(BODY) && (defined(PLAIN) || defined(GROUND) || defined(GRASS))
#define CORNERS
#endif

uniform vec4 uTint;
uniform vec4 uFlash;       // additional colour in which the mesh flashes
uniform float uRim;
uniform float uGlow;
uniform mat4 uToShade;     // from the world into the shadow map of static objects
uniform float uShades;     // 0 if there are no shadows

// Sunlight reaches a little around the edges, so that shapes stay visible in the shadow.
float sunOn(vec3 n) {
    float sun = clamp(dot(n, uSunWay) * 0.82 + 0.18, 0.0, 1.0);
    return sun * sun * (1.6 - 0.6 * sun);
}

vec3 ambientOn(vec3 n) { return uAmbient * mix(vec3(0.62, 0.58, 0.52), vec3(1.0, 1.04, 1.1), n.y * 0.5 + 0.5); }

// Rim light, glow, and the flash of an entity that is hit, which lights up in its own colours.
vec3 ownLight(vec3 base, vec3 n, vec3 view, float glow) {
    float edge = 1.0 - max(dot(n, view), 0.0);
    edge *= edge * edge;
    return (uSkyHorizon * 0.55 + uSun * 0.25) * (edge * uRim * (0.35 + 0.65 * max(n.y, 0.0)))
        + base * glow
        + uFlash.rgb * (base * 0.9 + 0.04 + 0.25 * edge);
}

// Look up the shadow slightly above the surface; otherwise the surface would shade itself.
vec3 inShade(vec3 place, vec3 n) { return (uToShade * vec4(place + n * 0.07, 1.0)).xyz; }
