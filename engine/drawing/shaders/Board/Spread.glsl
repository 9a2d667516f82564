// Comes into sight behind a wavy front from those sides that the tint names: nothing at 0, everything at 1.
input sampler2D _MainTex;
input float _AlphaCut = 1;
input vec4 _CutoutTint; // moving up, right, left, down

vec4 paint() {
    const float soft = 0.12, swell = 0.05;
    // The waves follow the world, so a front goes on in the next cell.
    vec2 waves = swell * (0.65 * sin(world.xy * 9.0 + _AlphaCut * 7.0) + 0.35 * sin(world.xy * 17.0 - _AlphaCut * 5.0));
    vec4 ways = vec4(extra.y, extra.x, 1.0 - extra.x, 1.0 - extra.y) + waves.xyyx + (1.0 - _CutoutTint) * 10.0;
    vec4 behind = mix(-swell, 1.0 + swell + soft, _AlphaCut) - ways;
    vec4 dry = 1.0 - smoothstep(0.0, soft, behind);
    float wet = 1.0 - dry.x * dry.y * dry.z * dry.w;

    float depth = max(max(behind.x, behind.y), max(behind.z, behind.w));
    float foam = (1.0 - smoothstep(soft, 2.2 * soft, depth)) * (1.0 - smoothstep(0.8, 1.0, _AlphaCut));
    vec4 sprite = texture(_MainTex, uv) * colour;
    return mix(sprite, vec4(sprite.a), 0.8 * foam) * wet;
}
