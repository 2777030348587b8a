#version 330
in vec2 uv;
uniform sampler2D uTexture;
out vec4 result;
void main() { result = vec4(texture(uTexture, uv).rgb, 1.0); }
