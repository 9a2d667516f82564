// Shows only around a place in the world.
input sampler2D _MainTex;
input float _WorldPosX;
input float _WorldPosY;
input float _Reach = 2;

vec4 paint() {
    float distance = length(world.xy - vec2(_WorldPosX, _WorldPosY));
    return texture(_MainTex, uv) * colour * smoothstep(_Reach, _Reach * 0.5, distance);
}
