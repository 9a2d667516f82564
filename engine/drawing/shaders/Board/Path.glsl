// Wobbles, shines, and breaks up as its folding goes down to 0.
#pragma whole
input sampler2D _MainTex;
input float _Amplitude;
input float _Shine;
input float _Folding = 1.1;

float speckle(vec2 at) {
    return fract(sin(dot(floor(at * 16.0), vec2(12.9898, 78.233))) * 43758.5453);
}

vec4 paint() {
    vec2 wobble = vec2(sin(world.y * 9.0 + Time * 12.0), cos(world.x * 9.0 + Time * 12.0)) * _Amplitude;
    vec4 sprite = texture(_MainTex, uv + wobble) * colour;
    float left = step(speckle(world.xy * 2.0), _Folding);
    return (sprite + vec4(vec3(0.5 * _Shine), 0) * sprite.a) * left;
}
