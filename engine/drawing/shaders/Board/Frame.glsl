input sampler2D _MainTex;
input float _Lightness;

vec4 paint() {
    vec4 sprite = texture(_MainTex, uv) * colour;
    return vec4(mix(sprite.rgb, sprite.aaa, _Lightness), sprite.a);
}
