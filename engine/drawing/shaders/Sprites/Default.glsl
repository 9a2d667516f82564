input sampler2D _MainTex;
input vec4 _Tint = 1, 1, 1, 1;

vec4 paint() {
    return texture(_MainTex, uv) * colour * vec4(_Tint.rgb * _Tint.a, _Tint.a);
}
