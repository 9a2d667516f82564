// A part of a picture of the screen, at its own place.
#pragma whole
input sampler2D _MainTex;
input float _CenterX;
input float _CenterY;
input float _CurrentSize = 1;

#ifdef VERTEX
vec4 locate(vec3 position) {
    vec2 pixels = vec2(textureSize(_MainTex, 0));
    vec2 place = vec2(_CenterX, _CenterY) + position.xy * _CurrentSize * vec2(pixels.y / pixels.x, 1);
    uv = place * 0.5 + 0.5;
    return vec4(place, 0, 1);
}
#else
vec4 paint() {
    return texture(_MainTex, uv);
}
#endif
