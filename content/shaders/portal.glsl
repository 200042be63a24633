// A hole in the air that whirls about its middle.
#include "scene"

#pragma vertex
#include "mesh"
layout(location = 11) in vec4 _Color;
layout(location = 12) in vec4 _DeepColor;
layout(location = 13) in vec4 _Offset;      // x: seconds by which it is ahead of others

#ifndef DEPTH_ONLY
out vec2 place;
flat out vec4 outer, deep;
flat out float time;
#endif

void main()
{
    gl_Position = toScreen(toWorld(position));
#ifndef DEPTH_ONLY
    place = uv * 2.0 - 1.0;
    outer = _Color;
    deep = _DeepColor;
    time = eye.w + _Offset.x;
#endif
}

#pragma fragment
#ifdef DEPTH_ONLY
void main() { }
#else
in vec2 place;
flat in vec4 outer, deep;
flat in float time;
out vec4 result;

void main()
{
    float r = length(place), angle = atan(place.y, place.x);
    float rim = 0.9 + 0.035 * sin(angle * 5.0 + time * 3.0) + 0.025 * sin(angle * 3.0 - time * 2.0);
    float arms = sin(angle * 3.0 + 7.0 * log(r + 0.12) + time * 5.0);
    float rings = sin(18.0 * r + time * 6.0);
    vec3 color = mix(deep.rgb, outer.rgb, soft(0.18, 0.85, r + 0.09 * arms + 0.03 * rings));
    color += (0.16 + 0.3 * soft(0.6, 0.9, r)) * soft(0.45, 1.0, arms) * soft(0.15, 0.5, r);
    color = mix(color, vec3(1.0), 0.75 * soft(0.1, 0.0, abs(r - rim + 0.07)));
    float alpha = soft(rim, rim - 0.04, r) * outer.a;
    float halo = 0.35 * soft(1.0, 0.85, r) * outer.a;
    result = vec4(mix(outer.rgb * halo, color, alpha), max(alpha, halo * 0.6));
}
#endif
