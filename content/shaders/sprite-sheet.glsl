// Shows one frame of a sprite that is a row of frames; _Progress picks it, from 0 to 1.
#define FINISH
#include "canvas"

uniform float _Progress, _Frames;
uniform vec4 _Sheet; // the sprite's part of the texture

vec4 finish(vec4 picture)
{
    float frame = min(floor(_Progress * _Frames), _Frames - 1.0);
    float x = _Sheet.x + (uv.x - _Sheet.x + frame * (_Sheet.z - _Sheet.x)) / _Frames;
    return look(vec2(x, uv.y)) * premultiplied(color);
}
