#version 330
in vec3 vertexPosition;
in vec3 vertexNormal;
in vec2 vertexTexCoord;
in vec4 vertexColor;
uniform mat4 uModel;
uniform mat4 uViewProjection;
uniform float uTime;
uniform float uSway;
uniform float uOutline;
uniform vec4 uTexturePlace;  // scale and offset
out vec3 place;
out vec3 normal;
out vec2 uv;
out vec4 color;

void main() {
    vec4 world = uModel * vec4(vertexPosition, 1.0);
    normal = normalize(mat3(uModel) * vertexNormal);
    // Leaves and grass carry in their alpha how far the wind may move them.
    if (uSway > 0.0) {
        float loose = (1.0 - vertexColor.a) * uSway;
        world.x += sin(uTime * 1.7 + world.x * 0.35 + world.z * 0.21) * loose * 0.16;
        world.z += cos(uTime * 1.3 + world.x * 0.19) * loose * 0.10;
    }
    world.xyz += normal * uOutline;
    place = world.xyz;
    uv = vertexTexCoord * uTexturePlace.xy + uTexturePlace.zw;
    color = vec4(vertexColor.rgb * vertexColor.rgb, vertexColor.a);
    gl_Position = uViewProjection * world;
}
