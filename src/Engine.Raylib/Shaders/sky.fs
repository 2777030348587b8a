in vec3 way;
uniform float uClouds;     // 0 for a clear sky, 2 for an overcast one
out vec4 result;

void main() {
    vec3 w = normalize(way);
    vec3 color = skyColor(w);
    if (w.y > 0.01) {
        vec2 p = w.xz / (w.y + 0.16) * 0.11 + vec2(uTime * 0.0011, uTime * 0.0004);
        float cloud = texture(uGrain, p).a * 0.74 + texture(uGrain, p * 3.1 + uTime * 0.0009).a * 0.26;
        float thick = smoothstep(0.56, 0.8, cloud + (uClouds - 1.0) * 0.42) * smoothstep(0.01, 0.16, w.y);
        // A cloud is grey where there are other clouds between it and the sun.
        float lit = clamp(0.62 + (cloud - texture(uGrain, p + uSunWay.xz * 0.016).a) * 2.6, 0.0, 1.0);
        color = mix(color, mix(uSkyHorizon * 0.62 + uAmbient * 0.12, uAmbient * 0.35 + uSun * 0.98, lit), thick * 0.92);
    }
    result = vec4(finish(veiled(color, w.y)), 1.0);
}
