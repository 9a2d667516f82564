// One direction of a soft blur. Drawn through twice, once across and once up, it blurs evenly.
#pragma whole
input sampler2D _MainTex;
input float _Radius = 4; // in pixels of the texture
input vec2 _Direction = 1, 0;

vec4 paint() {
    vec2 reach = _Direction * _Radius / vec2(textureSize(_MainTex, 0));
    vec4 sum = vec4(0);
    float weights = 0.0;
    for (int i = -12; i <= 12; ++i) {
        float at = float(i) / 12.0;
        float weight = exp(-4.0 * at * at);
        sum += texture(_MainTex, uv + at * reach) * weight;
        weights += weight;
    }
    return sum / weights * colour;
}
