// Foam round something that stands in the water: a collar, and rings that leave it. See WaterFloatRing.cs.
#include "scene"

#pragma vertex
#include "mesh"
out vec2 place;
out float outward;

void main()
{
    vec3 point = toWorld(position);
    place = point.xz;
    outward = uv.y;
    gl_Position = toScreen(point);
}

#pragma fragment
#ifdef DEPTH_ONLY
void main() { }
#else
in vec2 place;
in float outward;
out vec4 result;
uniform float _Opacity = 1.0;
uniform float _RingStartTime = -1000.0;
uniform float _RingSpeed = 1.0;     // rings a second
uniform float _RingCount = 2.0;     // seen at once

void main()
{
    float wobble = sin(place.x * 5.0 + eye.w * 1.7) * sin(place.y * 4.0 - eye.w * 1.3);
    float collar = soft(0.24, 0.16, outward + 0.06 * wobble);
    float phase = (eye.w - _RingStartTime) * _RingSpeed - (outward + 0.025 * wobble) * _RingCount;
    float ring = soft(0.2, 0.08, abs(fract(phase) - 0.5)) * step(0.0, phase) * soft(1.0, 0.3, outward);
    result = vec4(max(collar, 0.7 * ring) * _Opacity);
}
#endif
