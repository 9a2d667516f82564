// A piece of a hose that comes in at the bottom. It wobbles, shines, and is taken away from its far end.
#pragma whole
input sampler2D _MainTex; // straight, going up
input float _Bend; // 1: it leaves to the right, -1: to the left
input float _Amplitude; // in cells
input float _Shine;
input float _Folding = 1.1; // how much of its length is left

vec4 paint() {
    vec2 place = extra; // across and along
    if (_Bend != 0.0) {
        vec2 arm = vec2(0.5 + (0.5 - extra.x) * _Bend, extra.y);
        place = vec2(0.5 + (0.5 - length(arm)) * _Bend, atan(arm.y, arm.x) / radians(90.0));
    }
    // Both ends stay, where the next pieces join.
    place.x += _Amplitude * sin(place.y * radians(360.0)) * sin(Time * 30.0);
    vec4 sprite = texture(_MainTex, place) * colour;
    sprite.rgb = min(sprite.rgb * (1.0 + 0.12 * _Shine) + vec3(0.25, 0.14, 0.0) * _Shine * sprite.a, sprite.a);
    return sprite * smoothstep(0.0, 0.1, _Folding - place.y);
}
