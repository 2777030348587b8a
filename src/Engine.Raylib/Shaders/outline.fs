in vec3 place;
in vec3 normal;
in vec2 uv;
in vec4 color;
uniform vec4 uTint;
out vec4 result;
void main() { result = vec4(uTint.rgb / max(1.0, max(uTint.r, max(uTint.g, uTint.b))), uTint.a); }
