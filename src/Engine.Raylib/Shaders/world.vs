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
uniform float uTwirl;        // how far a texture that lies round a middle has turned
out vec3 place;
out vec3 normal;
out vec2 uv;
out vec4 color;

void main() {
    vec4 world = uModel * vec4(vertexPosition, 1.0);
    normal = normalize(mat3(uModel) * vertexNormal);
#if defined(LEAVES) || defined(GRASS)
    // Leaves and grass carry in their alpha how far the wind may move them.
    {
        float loose = (1.0 - vertexColor.a) * uSway;
        // Gusts run over the land, and between them leaves only tremble.
        float gust = sin(uTime * 0.9 - world.x * 0.06 - world.z * 0.045);
        gust = 0.35 + 0.65 * gust * gust;
        world.x += (sin(uTime * 1.9 + world.x * 0.4 + world.z * 0.27) * 0.11 + 0.09) * loose * gust;
        world.z += cos(uTime * 1.5 + world.x * 0.31) * loose * gust * 0.10;
    }
#endif
    world.xyz += normal * uOutline;
    place = world.xyz;
    uv = vertexTexCoord * uTexturePlace.xy + uTexturePlace.zw;
#ifndef PLAIN
    if (uTwirl > 0.0) uv.x += uTwirl * 0.25 + sin(uTwirl + uv.y * 4.0) * 0.12;
#endif
    color = vec4(vertexColor.rgb * vertexColor.rgb, vertexColor.a);
    gl_Position = uViewProjection * world;
}
