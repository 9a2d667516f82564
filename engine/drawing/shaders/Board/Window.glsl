// Hides what lies above and below a part of the screen. Towards it the surface fades out, on the sides it may end.
input sampler2D _MainTex;
input float _Size = 0.1; // of what is hidden at each end, as a part of the screen, like the next ones
input float _Blur = 0.01; // how soft it ends
input float _SideCrop = 0; // what stays free at each side; from there it fades in until the board begins
input float _Top = 1; // how much of it shows
input float _Bottom = 1;
input float _Alpha = 1;

vec4 paint() {
    vec2 at = gl_FragCoord.xy / Pixels;
    vec2 hidden = smoothstep(vec2(0), vec2(_Blur * 6.0), _Size - vec2(1.0 - at.y, at.y)) * vec2(_Top, _Bottom);
    float side = smoothstep(_SideCrop, 0.24, min(at.x, 1.0 - at.x));
    return texture(_MainTex, uv) * colour * (max(hidden.x, hidden.y) * side * _Alpha);
}
