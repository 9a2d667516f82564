input sampler2D _MainTex;

vec4 paint() {
    if (texture(_MainTex, uv).a * colour.a < 0.2) discard;
    return vec4(0);
}
