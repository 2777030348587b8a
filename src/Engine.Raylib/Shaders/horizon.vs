#version 330
in vec3 vertexPosition;
in vec4 vertexColor;
uniform mat4 uModel;
uniform mat4 uViewProjection;
out vec3 place;
out vec4 color;

void main() {
    vec4 world = uModel * vec4(vertexPosition, 1.0);
    place = world.xyz;
    color = vec4(vertexColor.rgb * vertexColor.rgb, vertexColor.a);
    // Set the depth just in front of the sky, behind everything else.
    vec4 at = uViewProjection * world;
    gl_Position = vec4(at.xy, at.w * 0.9999, at.w);
}
