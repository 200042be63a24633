// The foam behind a boat: two bright edges, and streaks between them that break up as they fade. See WaterWake.cs.
#include "scene"

#pragma vertex
#include "mesh"
layout(location = 5) in vec2 uv2;
out vec2 place;
out float edge, faded;

void main()
{
    vec3 point = toWorld(position);
    place = point.xz;
    edge = uv.y;
    faded = uv2.x;
    gl_Position = toScreen(point);
}

#pragma fragment
#ifdef DEPTH_ONLY
void main() { }
#else
in vec2 place;
in float edge, faded;
out vec4 result;

void main()
{
    float streaks = 0.5 + 0.25 * (sin(place.y * 3.1 + 1.6 * sin(place.x * 1.3)) + sin(place.x * 2.3 + 1.8 * sin(place.y * 1.9 + eye.w)));
    float rim = soft(0.6, 0.85, edge), within = soft(1.0, 0.92, edge + 0.12 * streaks);
    float foam = soft(-0.08, 0.08, streaks + 0.6 * rim - 0.5 - 0.7 * faded);
    result = vec4(within * (1.0 - faded * faded) * (0.2 + 0.7 * foam));
}
#endif
