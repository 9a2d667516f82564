// A straight picture that goes around the upper left corner: in from the left, out at the top.
#pragma whole
input sampler2D _MainTex;

vec4 paint() {
    vec2 arm = vec2(extra.x, 1.0 - extra.y);
    vec2 place = vec2(atan(arm.x, arm.y) / radians(90.0), 1.0 - length(arm));
    return textureGrad(_MainTex, fract(uv - extra + place), dFdx(extra), dFdy(extra)) * colour * step(0.0, place.y);
}
