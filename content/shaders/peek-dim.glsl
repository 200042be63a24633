// A dim on a canvas that opens from the middle, leaving a soft shade in the corners.
#define FINISH
#include "canvas"

uniform float _Reveal;   // 0 closed, 1 open
uniform vec4 _HolePos;   // the hole's centre in the world
uniform vec4 _Extents;   // half its size

vec4 finish(vec4 picture)
{
    float away = length((place.xy - _HolePos.xy) / _Extents.xy);
    float rim = mix(-0.6, 1.0, _Reveal);
    return picture * smoothstep(rim, rim + 0.6, away);
}
