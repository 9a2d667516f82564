// Like Blur, but red spreads farthest and blue least, so that a glow grows warmer away from its source.
#pragma whole
input sampler2D _MainTex;
input float _Radius = 4;
input vec2 _Direction = 1, 0;

vec4 paint() {
    vec2 reach = _Direction * _Radius / vec2(textureSize(_MainTex, 0));
    vec4 sum = vec4(0), weights = vec4(0);
    for (int i = -20; i <= 20; ++i) {
        float at = float(i) / 20.0;
        vec4 weight = exp(-at * at * vec4(4, 5.5, 8, 4));
        sum += texture(_MainTex, uv + at * reach) * weight;
        weights += weight;
    }
    return sum / weights * colour;
}
