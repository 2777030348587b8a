#version 330
uniform vec3 uEye;
uniform vec3 uSunWay;      // towards the sun
uniform vec3 uSun;
uniform vec3 uAmbient;
uniform vec3 uSkyTop;
uniform vec3 uSkyHorizon;
uniform vec4 uFog;         // colour, and how strong it may get
uniform vec2 uFogRange;
uniform float uTime;

float hash(vec2 p) { p = fract(p * vec2(0.1031, 0.1030)); p += dot(p, p.yx + 33.33); return fract((p.x + p.y) * p.x); }

float noise(vec2 p) {
    vec2 i = floor(p), f = fract(p);
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(hash(i), hash(i + vec2(1, 0)), f.x), mix(hash(i + vec2(0, 1)), hash(i + vec2(1, 1)), f.x), f.y);
}

vec3 skyColor(vec3 way) {
    float up = clamp(way.y, 0.0, 1.0);
    vec3 color = mix(uSkyHorizon, uSkyTop, pow(up, 0.55));
    float sun = max(dot(way, uSunWay), 0.0);
    return color + uSun * (pow(sun, 350.0) * 1.2 + pow(sun, 12.0) * 0.16);
}

// Light is added in linear space; the curve keeps bright places from burning out.
vec3 finish(vec3 linear) {
    linear = linear / (1.0 + linear * 0.28) * 1.16;
    return pow(clamp(linear, 0.0, 1.0), vec3(1.0 / 2.2));
}

vec3 fogged(vec3 color, vec3 place) {
    float away = length(place - uEye);
    float thick = clamp((away - uFogRange.x) / max(1.0, uFogRange.y - uFogRange.x), 0.0, 1.0);
    vec3 way = (place - uEye) / max(away, 0.001);
    vec3 fog = mix(uFog.rgb, uFog.rgb + uSun * 0.12, pow(max(dot(way, uSunWay), 0.0), 4.0));
    return mix(color, fog, thick * thick * (3.0 - 2.0 * thick) * uFog.a);
}
