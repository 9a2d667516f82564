// A ring that runs outwards and bends the picture of the screen below it.
#pragma whole
input sampler2D _MainTex;
input float _CenterX;
input float _CenterY;
input float _CurrentSize = 1;
input float _MaxSize = 1;
input float _EffectTime; // from 0 to 1
input float _Strength = 0.08;

#ifdef VERTEX
vec4 locate(vec3 position) {
    vec2 pixels = vec2(textureSize(_MainTex, 0));
    vec2 place = vec2(_CenterX, _CenterY) + position.xy * _CurrentSize * vec2(pixels.y / pixels.x, 1);
    uv = place * 0.5 + 0.5;
    extra = position.xy;
    return vec4(place, 0, 1);
}
#else
vec4 paint() {
    float distance = length(extra);
    float fromRing = (distance - _EffectTime) / 0.25;
    float wave = sin(fromRing * 3.14159) * exp(-4.0 * fromRing * fromRing);
    float fade = (1.0 - _EffectTime) * smoothstep(1.0, 0.8, distance);
    vec2 pixels = vec2(textureSize(_MainTex, 0));
    vec2 way = extra / max(distance, 0.001) * vec2(pixels.y / pixels.x, 1);
    vec4 seen = texture(_MainTex, uv - way * wave * fade * _Strength * _MaxSize);
    return seen + vec4(vec3(max(wave, 0.0) * fade * 0.15), 0) * seen.a;
}
#endif
