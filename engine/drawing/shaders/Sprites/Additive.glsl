// Light: it only brightens what lies below.
input sampler2D _MainTex;
input vec4 _Tint = 1, 1, 1, 1;

vec4 paint() {
    return vec4((texture(_MainTex, uv) * colour).rgb * _Tint.rgb * _Tint.a, 0);
}
