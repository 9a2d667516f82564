// A lit sign with spots of light that run through it.
input sampler2D _MainTex;
input float _NeonInt = 1;
input float _NeonSpotInt = 1.2;
input float _NeonSpeed = 0.5;

vec4 paint() {
    vec4 sprite = texture(_MainTex, uv) * colour;
    float run = fract((world.x + world.y) * 0.25 - Time * _NeonSpeed);
    float spot = exp(-pow((run - 0.5) * 8.0, 2.0)) * (_NeonSpotInt - 1.0);
    return vec4(sprite.rgb * (_NeonInt + max(spot, 0.0) * 2.0), sprite.a);
}
