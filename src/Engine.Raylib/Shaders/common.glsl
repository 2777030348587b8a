#version 330
#extension GL_ARB_texture_gather : enable
uniform vec3 uEye;
uniform vec3 uSunWay;      // direction towards the sun
uniform vec3 uSun;
uniform vec3 uAmbient;
uniform vec3 uSkyTop;
uniform vec3 uSkyHorizon;
uniform vec4 uFog;         // colour, and maximum strength in alpha
uniform vec2 uFogRange;
uniform float uTime;

uniform sampler2D uGrain;  // noise: soft clouds in red, short strokes in green, pebbles in blue, the sky's clouds in alpha

float noise(vec2 p) { return texture(uGrain, p * 0.0625).r; }

vec3 skyColor(vec3 way) {
    float up = clamp(way.y, 0.0, 1.0);
    vec3 color = mix(uSkyHorizon, uSkyTop, 1.0 - (1.0 - up) * (1.0 - up) * (1.0 - sqrt(up) * 0.55));
    float sun = max(dot(way, uSunWay), 0.0), wide = sun * sun * sun;
    wide *= wide;
    return color + uSun * (smoothstep(0.9988, 0.9994, sun) * 2.0 + wide * wide * wide * 0.3 + wide * 0.06);
}

// Thick fog covers part of the sky, too; on a clear day there is only a little haze at the horizon.
float veil() { return clamp(1.0 - (uFogRange.y - 70.0) / 200.0, 0.0, 1.0) * uFog.a; }
vec3 veiled(vec3 sky, float up) { float mist = veil(); return mix(uFog.rgb, sky, smoothstep(-0.06, mix(0.07, 0.8, mist), up + 0.02)); }

// Converts linear light (squared colours) to screen colours. The curve keeps bright areas from becoming plain white;
// dark areas turn slightly blue, bright ones golden.
vec3 finish(vec3 linear) {
    linear = max(linear * 1.34 - 0.012, 0.0);
    float bright = dot(linear, vec3(0.3, 0.59, 0.11));
    linear = mix(vec3(bright), linear, 1.1) * mix(vec3(0.93, 0.99, 1.1), vec3(1.04, 1.0, 0.94), min(bright * 2.2, 1.0));
    return sqrt(max(linear / (1.0 + linear * 0.34), 0.0));
}

// Fog between the camera and a point: its colour, and its density in alpha.
vec4 mistAt(float away, vec3 view) {
    float thick = clamp((away - uFogRange.x) / max(1.0, uFogRange.y - uFogRange.x), 0.0, 1.0);
    float air = max(0.0, away - 25.0) * 0.0042;
    thick = max(thick * thick * (3.0 - 2.0 * thick), 0.6 * air / (1.0 + air));
    float glow = max(-dot(view, uSunWay), 0.0);
    glow *= glow;
    return vec4(uFog.rgb + uSun * (0.16 * glow * glow), thick * uFog.a);
}

vec3 fogged(vec3 color, float away, vec3 view) { vec4 mist = mistAt(away, view); return mix(color, mist.rgb, mist.a); }
