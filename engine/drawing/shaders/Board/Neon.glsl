// A lit sign. A glare runs across it, and follows the world so that it passes from cell to cell.
input sampler2D _MainTex;
input float _NeonInt = 1; // the brightness of all of it
input float _NeonSpotInt = 1.2; // and of the glare; at 1 there is none
input float _NeonSpeed = 0.5; // glares a second

vec4 paint() {
    vec4 sprite = texture(_MainTex, uv) * colour;
    float away = (fract((world.x - 0.6 * world.y) / 7.0 - Time * _NeonSpeed) - 0.5) * 14.0;
    float glare = exp(-away * away) * max(_NeonSpotInt - 1.0, 0.0);
    vec3 warmth = vec3(1.0, 0.82, 0.5) * sprite.a * (0.6 * glare + 0.2 * max(_NeonInt - 1.0, 0.0));
    return vec4(min(sprite.rgb * (_NeonInt + glare) + warmth, sprite.a), sprite.a);
}
