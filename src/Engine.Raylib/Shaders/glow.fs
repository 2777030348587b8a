#version 330
in vec2 uv;
uniform vec2 uPixel;          // size of a pixel of the texture that is read
out vec4 result;
#ifdef GATHER
uniform sampler2D _BlurTexA;
uniform sampler2D _BlurTexB;
uniform float _BloomThreshold;
uniform vec4 _BloomTexFactors;

vec3 above(vec3 c) { return c * max(0.0, max(c.r, max(c.g, c.b)) - _BloomThreshold); }

vec3 around(sampler2D map, float away) {
    return (above(texture(map, uv + uPixel * vec2(away, 0.0)).rgb) + above(texture(map, uv - uPixel * vec2(away, 0.0)).rgb)
        + above(texture(map, uv + uPixel * vec2(0.0, away)).rgb) + above(texture(map, uv - uPixel * vec2(0.0, away)).rgb)) * 0.25;
}

void main() {
    result = vec4(above(texture(_BlurTexA, uv).rgb) * _BloomTexFactors.x + around(_BlurTexB, 1.0) * _BloomTexFactors.y + around(_BlurTexB, 3.0) * _BloomTexFactors.z, 1.0);
}
#else
uniform sampler2D uTexture;

void main() {
    result = (texture(uTexture, uv - uPixel) + texture(uTexture, uv + uPixel) + texture(uTexture, uv + uPixel * vec2(1.0, -1.0)) + texture(uTexture, uv + uPixel * vec2(-1.0, 1.0))) * 0.25;
}
#endif
