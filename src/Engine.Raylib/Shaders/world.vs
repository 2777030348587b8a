#include light.glsl
in vec3 vertexPosition;
in vec3 vertexNormal;
in vec2 vertexTexCoord;
in vec4 vertexColor;
uniform mat4 uModel;
uniform mat4 uViewProjection;
uniform float uSway;
#ifdef OUTLINE
uniform float uOutline;
#endif
uniform vec4 uTexturePlace;  // scale and offset
uniform float uTwirl;        // rotation of a texture that is wrapped around a centre
out vec3 place;
out vec3 normal;
out vec2 uv;
out vec4 color;
#ifdef FIRE
const int fires = 12;
uniform vec4 uFires[fires * 2];  // positions, with 1 / reach in w; then the colours
out vec3 firelight;
#endif
#ifdef CORNERS
out vec3 still;              // light that shadows leave, fog included
out vec3 sunny;              // sunlight, which shadows take away
out vec3 air;                // fog, added last where each pixel has its own colour
out vec3 shadeAt;
#endif

#ifdef BAKED
layout(location = 7) in vec4 vertexBones;
layout(location = 8) in vec4 vertexWeights;
uniform sampler2D _GPUSkinning_TextureMatrix;  // one row for each frame, three pixels for each bone
uniform vec4 _GPUSkinning_TextureSize_NumPixelsPerFrame;
uniform vec4 _GPUSkinning_FrameIndex_PixelSegmentation;
uniform vec4 _GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade;
uniform mat4 _GPUSkinning_RootMotion;
uniform mat4 _GPUSkinning_RootMotion_CrossFade;

mat3x4 boneAt(float bone, int row) {
    ivec2 at = ivec2(int(bone) * 3, row);
    return mat3x4(texelFetch(_GPUSkinning_TextureMatrix, at, 0), texelFetch(_GPUSkinning_TextureMatrix, at + ivec2(1, 0), 0), texelFetch(_GPUSkinning_TextureMatrix, at + ivec2(2, 0), 0));
}

vec3 posed(vec4 point, vec4 frame, mat4 root) {
    int row = int(frame.x + frame.y / _GPUSkinning_TextureSize_NumPixelsPerFrame.x + 0.5);
    mat3x4 pose = boneAt(vertexBones.x, row) * vertexWeights.x + boneAt(vertexBones.y, row) * vertexWeights.y;
    return (root * vec4(point * pose, point.w)).xyz;
}

vec4 posed(vec4 point) {
    vec3 now = posed(point, _GPUSkinning_FrameIndex_PixelSegmentation, _GPUSkinning_RootMotion);
#ifdef BLEND
    vec4 before = _GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade;
    now = mix(posed(point, before, _GPUSkinning_RootMotion_CrossFade), now, before.z);
#endif
    return vec4(now, point.w);
}
#else
vec4 posed(vec4 point) { return point; }
#endif

void main() {
    vec4 world = uModel * posed(vec4(vertexPosition, 1.0));
    normal = mat3(uModel) * posed(vec4(vertexNormal, 0.0)).xyz;
    normal /= max(length(normal), 1e-6);
#if defined(LEAVES) || defined(GRASS)
    // The alpha of leaves and grass tells how firm they are: the wind moves 0 most, and 1 not at all.
    {
        float loose = (1.0 - vertexColor.a) * uSway;
        // Gusts move across the land; between them the leaves only tremble.
        float gust = sin(uTime * 0.9 - world.x * 0.06 - world.z * 0.045);
        gust = 0.35 + 0.65 * gust * gust;
        world.x += (sin(uTime * 1.9 + world.x * 0.4 + world.z * 0.27) * 0.11 + 0.09) * loose * gust;
        world.z += cos(uTime * 1.5 + world.x * 0.31) * loose * gust * 0.10;
    }
#endif
#ifdef OUTLINE
    world.xyz += normal * uOutline;
#endif
    place = world.xyz;
#ifdef FIRE
    firelight = vec3(0.0);
    for (int i = 0; i < fires; i++) {
        vec3 to = uFires[i].xyz - place;
        float away = length(to), shine = max(0.0, 1.0 - away * uFires[i].w);
        firelight += uFires[fires + i].rgb * (shine * shine * 2.0 * max(0.1, dot(normal, to) / max(away, 0.1)));
    }
#endif
    uv = vertexTexCoord * uTexturePlace.xy + uTexturePlace.zw;
#ifndef PLAIN
    if (uTwirl > 0.0) uv.x += uTwirl * 0.25 + sin(uTwirl + uv.y * 4.0) * 0.12;
#endif
    color = vec4(vertexColor.rgb * vertexColor.rgb, vertexColor.a);
#ifdef CORNERS
    vec3 toEye = uEye - place;
    float away = length(toEye);
    vec3 view = toEye / away;
    vec4 mist = mistAt(away, view);
#if defined(GROUND) || defined(LEAVES)
    vec3 base = vec3(1.0);
#elif defined(GRASS)
    vec3 base = color.rgb;
#else
    vec3 base = color.rgb * uTint.rgb;
#endif
    still = base * ambientOn(normal);
#ifdef PLAIN
    still += ownLight(base, normal, view, uGlow + uv.x);
#endif
#ifdef FIRE
    still += (base + 0.03) * firelight;
#endif
    still *= 1.0 - mist.a;
    sunny = base * uSun * (1.25 * sunOn(normal) * (1.0 - mist.a));
    air = mist.rgb * mist.a;
#if !defined(GROUND) && !defined(LEAVES)
    still += air;
#endif
    shadeAt = uShades > 0.5 ? inShade(place, normal) : vec3(-1.0);
#endif
    gl_Position = uViewProjection * world;
}
