// Vanishes behind a front that moves over the board.
input sampler2D _MainTex;
input float _GradWorldPosX = -100000; // a point of the front
input float _GradWorldPosY = -100000;
input float _Degrees; // clockwise from the right, which way it moves

float speckle(vec2 at) {
    return fract(sin(dot(floor(at * 24.0), vec2(12.9898, 78.233))) * 43758.5453);
}

vec4 paint() {
    vec4 sprite = texture(_MainTex, uv) * colour;
    float turn = -radians(_Degrees);
    float ahead = dot(world.xy - vec2(_GradWorldPosX, _GradWorldPosY), vec2(cos(turn), sin(turn)));
    float left = ahead + (speckle(world.xy) - 0.5) * 0.5;
    float glow = smoothstep(0.35, 0.0, left);
    return (sprite + vec4(vec3(0.9, 0.7, 0.3) * glow, 0) * sprite.a) * smoothstep(-0.05, 0.05, left);
}
