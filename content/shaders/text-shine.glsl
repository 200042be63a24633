// A band of light that sweeps over lettering after each pause; ShineEffectController sets all values.
#define FINISH
#include "canvas"
uniform float _Now, _ActivationTime, _ShineTrigger, _ShineInterval, _ShineDuration;
uniform float _ShineWidth, _ShineMargin, _ShineStrength, _ShineStart, _ShineEnd;
uniform vec4 _ShineDirection;

vec4 finish(vec4 picture)
{
    if (_ShineTrigger < 0.5) return picture;
    float time = mod(_Now - _ActivationTime, _ShineInterval + _ShineDuration) - _ShineInterval;
    float band = mix(-_ShineMargin, 1.0 + _ShineMargin, time / _ShineDuration);
    vec2 direction = length(_ShineDirection.xy) > 0.001 ? normalize(_ShineDirection.xy) : vec2(1.0, 0.0);
    float along = (dot(place.xy, direction) - _ShineStart) / (_ShineEnd - _ShineStart);
    float light = time < 0.0 ? 0.0 : 1.0 - smoothstep(0.0, _ShineWidth, abs(along - band));
    return vec4(mix(picture.rgb, vec3(picture.a), min(light * _ShineStrength, 1.0)), picture.a);
}
