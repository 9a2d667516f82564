// A band of light that runs over the whole screen, and brightens only what is drawn with this.
input sampler2D _MainTex;
input mat4 _Transform; // its first axis is the way that the band takes
input float _Sweep; // from 0 to 1
input float _SweepEnabled;
input float _SweepProgressScale = 1; // how far it has to run, in widths of the screen

vec4 paint() {
    vec4 sprite = texture(_MainTex, uv) * colour;
    vec2 place = (gl_FragCoord.xy - Pixels * 0.5) / Pixels.x;
    float along = dot(place, _Transform[0].xy) - (_Sweep - 0.5) * _SweepProgressScale;
    float light = exp(-along * along * 300.0) * _SweepEnabled;
    return sprite + vec4(vec3(light * 0.8), 0) * sprite.a;
}
