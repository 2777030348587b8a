#version 330
in vec3 vertexPosition;
uniform mat4 uToWorld;
uniform vec3 uEye;
out vec3 way;

void main() {
    vec4 far = uToWorld * vec4(vertexPosition.xy, 1.0, 1.0);
    way = far.xyz / far.w - uEye;
    gl_Position = vec4(vertexPosition.xy, 0.99999, 1.0);
}
