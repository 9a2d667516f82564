// For a picture that scrolls: what leaves on one side comes back on the other.
#pragma whole
input sampler2D _MainTex;

vec4 paint() {
    return textureGrad(_MainTex, fract(uv), dFdx(uv), dFdy(uv)) * colour;
}
