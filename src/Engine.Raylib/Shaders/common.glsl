#version 330
#extension GL_ARB_texture_gather : enable
uniform vec3 uEye;
uniform vec3 uSunWay;      // towards the sun
uniform vec3 uSun;
uniform vec3 uAmbient;
uniform vec3 uSkyTop;
uniform vec3 uSkyHorizon;
uniform vec4 uFog;         // colour, and how strong it may get
uniform vec2 uFogRange;
uniform float uTime;

uniform sampler2D uGrain;  // soft clouds in red, short strokes in green

float noise(vec2 p) { return texture(uGrain, p * 0.0625).r; }

vec3 skyColor(vec3 way) {
    float up = clamp(way.y, 0.0, 1.0);
    vec3 color = mix(uSkyHorizon, uSkyTop, sqrt(up));
    float sun = max(dot(way, uSunWay), 0.0), wide = sun * sun * sun;
    wide *= wide;
    return color + uSun * (pow(sun, 350.0) * 1.2 + wide * wide * 0.16);
}

// Light is added in linear space, where colours are their squares; the curve keeps bright places from burning out.
vec3 finish(vec3 linear) {
    linear = max(linear * 1.3 - 0.012, 0.0);
    linear = mix(vec3(dot(linear, vec3(0.3, 0.59, 0.11))), linear, 1.12);
    return sqrt(clamp(linear / (1.0 + linear * 0.34), 0.0, 1.0));
}

vec3 fogged(vec3 color, float away, vec3 view) {
    float thick = clamp((away - uFogRange.x) / max(1.0, uFogRange.y - uFogRange.x), 0.0, 1.0);
    thick = max(thick * thick * (3.0 - 2.0 * thick), 0.6 * (1.0 - exp(min(0.0, 20.0 - away) * 0.0042)));
    float glow = max(-dot(view, uSunWay), 0.0);
    glow *= glow;
    return mix(color, uFog.rgb + uSun * (0.12 * glow * glow), thick * uFog.a);
}
