// A stretched picture with a soft elliptic hole; CircleHole says where.
#define FINISH
#include "canvas"
uniform vec4 _HolePos, _HoleSize, _OverlaySize;

vec4 finish(vec4 picture)
{
    vec2 fromHole = (side - 0.5) * _OverlaySize.xy - _HolePos.xy;
    return picture * smoothstep(0.94, 1.1, length(fromHole / max(_HoleSize.xy * 0.5, vec2(1.0))));
}
