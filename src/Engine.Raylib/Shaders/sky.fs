in vec3 way;
uniform float uClouds;     // 0 for a clear sky, 2 for one that is shut
out vec4 result;

void main() {
    vec3 w = normalize(way);
    vec3 color = skyColor(w);
    if (w.y > 0.02) {
        vec2 p = w.xz / (w.y + 0.18) * 1.6 + vec2(uTime * 0.008, 0.0);
        float cloud = noise(p) * 0.65 + noise(p * 2.7) * 0.35;
        cloud = smoothstep(0.5, 0.78, cloud + (uClouds - 1.0) * 0.4) * smoothstep(0.02, 0.3, w.y);
        color = mix(color, vec3(0.95, 0.95, 0.97) * (uAmbient + uSun * 0.5), cloud * 0.7);
    }
    // Ground haze joins the fog below the horizon.
    color = mix(uFog.rgb, color, smoothstep(-0.04, 0.12, w.y));
    result = vec4(finish(color), 1.0);
}
