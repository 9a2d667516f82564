// Comes into sight from those sides that the tint names, until it is complete at 1.
input sampler2D _MainTex;
input float _AlphaCut = 1;
input vec4 _CutoutTint; // moving up, right, left, down

vec4 paint() {
    vec4 ways = vec4(extra.y, extra.x, 1.0 - extra.x, 1.0 - extra.y) + (1.0 - _CutoutTint) * 10.0;
    float way = min(min(ways.x, ways.y), min(ways.z, ways.w));
    way += 0.04 * sin(extra.x * 19.0 + extra.y * 23.0);
    return texture(_MainTex, uv) * colour * smoothstep(0.0, 0.08, _AlphaCut * 1.15 - way);
}
