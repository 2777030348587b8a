#version 330
in vec3 place;
in vec2 uv;
in vec4 color;
uniform sampler2D uTexture;
uniform sampler2D uGlyphs;
uniform mat4 uToClip;
uniform vec4 uClip;        // centre and half the size of the clip area
uniform vec2 uSoft;
uniform float uFilm;       // 1 for render textures, which have their first row at the bottom
uniform float uGone;       // how far the texture has dissolved, 0 to 1
out vec4 result;

#ifdef DISSOLVES
float grain(vec2 p) { return fract(sin(dot(p, vec2(12.9898, 78.233))) * 43758.5453); }
float cloud(vec2 p) {
    vec2 cell = floor(p), part = smoothstep(0.0, 1.0, p - cell);
    return mix(
        mix(grain(cell), grain(cell + vec2(1.0, 0.0)), part.x),
        mix(grain(cell + vec2(0.0, 1.0)), grain(cell + vec2(1.0, 1.0)), part.x),
        part.y
    );
}
#endif

void main() {
    vec4 c = uv.x > 1.5 ? vec4(1.0, 1.0, 1.0, texture(uGlyphs, uv - vec2(2.0, 0.0)).a) : texture(uTexture, vec2(uv.x, abs(uFilm - uv.y)));
    c *= vec4(color.rgb * 1.5, color.a); // the same number as QuadWriter.Brightest
#ifdef CLIPS
    vec2 inside = uClip.zw - abs((uToClip * vec4(place, 1.0)).xy - uClip.xy);
    if (inside.x < 0.0 || inside.y < 0.0) discard;
    c.a *= clamp(inside.x / max(uSoft.x, 0.001), 0.0, 1.0) * clamp(inside.y / max(uSoft.y, 0.001), 0.0, 1.0);
#endif
#ifdef DISSOLVES
    float left = cloud(gl_FragCoord.xy / 46.0) * 0.7 + cloud(gl_FragCoord.xy / 11.0) * 0.3 - uGone;
    if (left < 0.0) discard;
    c.rgb += smoothstep(0.08, 0.0, left) * vec3(0.85, 0.6, 0.28);
#endif
    result = c;
}
