// Letters. Each channel of the texture holds some, as distances to their outlines: 0.5 on the outline, more inside. So
// they are sharp at every size, and can have an edge and a shadow. Widths are shares of the font size, at most 0.12.
input sampler2D _MainTex;
input vec4 _EdgeColor = 0, 0, 0, 1;
input float _EdgeWidth = 0;
input vec4 _ShadowColor = 0, 0, 0, 0;
input vec4 _ShadowOffset = 0, 0, 0, 0; // and in z how soft it is
input float _Weight = 0;               // bolder above 0, finer below

const float Reach = 0.125, PictureSize = 48.0;

float field(vec2 place) {
    vec3 fields = texture(_MainTex, place).rgb;
    return (extra.x < 0.5 ? fields.r : extra.x < 1.5 ? fields.g : fields.b) - 0.502;
}

vec4 over(vec4 above, vec4 below) {
    return above + below * (1.0 - above.a);
}

vec4 paint() {
    vec2 size = vec2(textureSize(_MainTex, 0));
    // How many pixels of the screen the field takes from one end to the other.
    float pixels = 2.0 * Reach * PictureSize / max(0.001, length(fwidth(uv * size)) * 0.7071);
    float inside = field(uv) + _Weight / Reach * 0.5;
    vec4 shown = colour * clamp(inside * pixels + 0.5, 0.0, 1.0);
    if (_EdgeWidth > 0.0) {
        vec4 edge = vec4(_EdgeColor.rgb, 1.0) * _EdgeColor.a * colour.a;
        shown = over(shown, edge * clamp((inside + _EdgeWidth / Reach * 0.5) * pixels + 0.5, 0.0, 1.0));
    }
    if (_ShadowColor.a > 0.0) {
        vec4 shadow = vec4(_ShadowColor.rgb, 1.0) * _ShadowColor.a * colour.a;
        float below = field(uv - _ShadowOffset.xy * PictureSize / size) + _EdgeWidth / Reach * 0.5;
        float softness = max(1.0 / pixels, _ShadowOffset.z / Reach * 0.5);
        shown = over(shown, shadow * clamp(below / softness + 0.5, 0.0, 1.0));
    }
    return shown;
}
