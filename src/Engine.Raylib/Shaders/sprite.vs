#version 330
in vec3 vertexPosition;
in vec2 vertexTexCoord;
in vec4 vertexColor;
uniform mat4 uViewProjection;
out vec3 place;
out vec2 uv;
out vec4 color;

void main() {
    place = vertexPosition;
    uv = vertexTexCoord;
    color = vertexColor;
    gl_Position = uViewProjection * vec4(vertexPosition, 1.0);
}
