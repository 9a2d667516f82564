// Light on a bar: it lies on the part that is filled, and is brightest at its end.
input sampler2D _MainTex; // red: how far along the bar a point is; green: how much light it may get
input float _Progress; // from 0 to 1

vec4 paint() {
    vec4 point = texture(_MainTex, uv);
    float behind = _Progress - point.r;
    return colour * point.g * smoothstep(0.0, 0.03, behind) * (0.3 + 0.7 * exp(-abs(behind) * 9.0));
}
