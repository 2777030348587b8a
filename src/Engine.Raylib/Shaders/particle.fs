in vec3 place;
in vec2 uv;
in vec4 color;
uniform sampler2D uTexture;
uniform float uUseTexture;
out vec4 result;

void main() {
    vec4 shape = uUseTexture > 0.5 ? texture(uTexture, uv) : vec4(1.0, 1.0, 1.0, pow(max(0.0, 1.0 - length(uv * 2.0 - 1.0)), 1.6));
    result = shape * color;
    if (result.a < 0.004) discard;
}
