#version 330
#extension GL_ARB_texture_gather : enable
in vec2 uv;
uniform sampler2D uTexture;   // the rendered world
uniform sampler2D _BlurTexD;  // its glow
uniform vec2 uPixel;          // size of a pixel, as a fraction of the image
uniform float _BloomIntensity;
uniform vec4 _BloomTint;
uniform vec4 _CloseTint;
uniform float _CloseTintStrength;
uniform float _DesaturateDarksStrength;
out vec4 result;

float bright(vec3 c) { return dot(c, vec3(0.3, 0.59, 0.11)); }

#ifdef SHIMMER
uniform vec4 uShimmer[4];     // position, height as a fraction of the image, strength
uniform float uWide;          // aspect ratio of the image
uniform float uTime;

// Distorts the image by waves that run outwards through hot air and fade towards its edge.
vec2 bent(vec2 at) {
    vec2 shift = vec2(0.0);
    for (int i = 0; i < 4; i++) {
        vec2 way = at - uShimmer[i].xy;
        float far = length(way * vec2(uWide, 1.0)) / uShimmer[i].z, left = max(0.0, 1.0 - far);
        shift += way * (left * left * uShimmer[i].w * sin(far * 24.0 - uTime * 22.0));
    }
    return at + shift;
}
#endif

void main() {
#ifdef SHIMMER
    vec2 at = bent(uv);
#else
    vec2 at = uv;
#endif
    vec3 color = texture(uTexture, at).rgb;
#ifdef SMOOTH
    // Antialiasing: mixes neighbouring pixels along an edge.
#ifdef GL_ARB_texture_gather
    // Red alone is enough to find edges, and reading it from four pixels costs no more than one whole colour.
    vec4 around = textureGather(uTexture, at);
    float a = around.w, b = around.z, c = around.x, d = around.y;
#else
    float a = bright(texture(uTexture, at - uPixel * 0.5).rgb), b = bright(texture(uTexture, at + uPixel * vec2(0.5, -0.5)).rgb);
    float c = bright(texture(uTexture, at + uPixel * vec2(-0.5, 0.5)).rgb), d = bright(texture(uTexture, at + uPixel * 0.5).rgb);
#endif
    float low = min(min(a, b), min(c, d)), high = max(max(a, b), max(c, d));
    vec2 along = vec2((c + d) - (a + b), (a + c) - (b + d));
    along /= max(max(abs(along.x), abs(along.y)), 0.001);
    bool edge = high - low > max(0.04, high * 0.12);
#ifdef SOFT
    // Cheaper variant for slow machines: reads two colours instead of five.
    along *= edge ? 0.55 : 0.0;
    color = (texture(uTexture, at + along * uPixel).rgb + texture(uTexture, at - along * uPixel).rgb) * 0.5;
#else
    if (edge) {
        vec3 near = (texture(uTexture, at + along * uPixel * 0.33).rgb + texture(uTexture, at - along * uPixel * 0.33).rgb) * 0.5;
        vec3 wide = near * 0.5 + (texture(uTexture, at + along * uPixel).rgb + texture(uTexture, at - along * uPixel).rgb) * 0.25;
#ifdef GL_ARB_texture_gather
        float light = wide.r;
#else
        float light = bright(wide);
#endif
        color = light < low || light > high ? near : wide;
    }
#endif
#endif
#ifdef GLOW
    vec3 glow = texture(_BlurTexD, at).rgb * _BloomIntensity * _BloomTint.rgb;
#ifdef ONLY
    color = glow;
#else
    color += glow * (1.0 - 0.6 * min(color, 1.0));
#endif
#endif
#ifdef COLORS
    // Moves colours that are similar to the tint towards it, and makes dark colours greyer.
    float light = bright(color);
    float near = max(dot(normalize(color + 0.001), normalize(_CloseTint.rgb + 0.001)), 0.0);
    near *= near; near *= near; near *= near;
    color = mix(color, light * (0.55 + _CloseTint.rgb * 0.75), near * near * _CloseTintStrength * 0.3);
    float dark = clamp(1.0 - light * 2.6, 0.0, 1.0);
    color = mix(color, vec3(light), dark * dark * _DesaturateDarksStrength);
#endif
    result = vec4(color, 1.0);
}
