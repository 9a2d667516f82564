// The light that an icon gives, before it is blurred. There is room around it for the blur.
#pragma whole
input sampler2D _MainTex;

vec4 paint() {
    vec2 at = (uv - 0.5) * 2.0 + 0.5;
    vec2 inside = step(vec2(0), at) * step(at, vec2(1));
    vec4 icon = texture(_MainTex, at) * inside.x * inside.y;
    return vec4(mix(icon.rgb, icon.aaa, 0.35), icon.a) * 1.6;
}
