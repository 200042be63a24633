// Plants, rocks and houses round the level: matte, so that the toys stand out, and painted by the colours of their vertices.
#include "scene"

#pragma vertex
#include "mesh"
layout(location = 11) in vec4 _Color;
layout(location = 12) in vec4 _Sway;   // how far the wind moves the top, as a share of the height

#ifndef DEPTH_ONLY
out vec3 worldPoint, worldNormal, tint;
#endif

void main()
{
    vec3 point = toWorld(position), scale = scaleOfPlace();
    float top = meshCenter.y + meshHalf.y, share = position.y / top;
    point.x += _Sway.x * top * scale.y * share * share * sin(eye.w * 1.4 + worldX.w * 0.3 + worldZ.w * 0.2 + position.x * 0.6);
    gl_Position = toScreen(point);
#ifndef DEPTH_ONLY
    worldPoint = point;
    worldNormal = normalInWorld(scale);
    tint = toLinear(_Color.rgb * color.rgb);
#endif
}

#pragma fragment
#ifdef DEPTH_ONLY
void main() { }
#else
in vec3 worldPoint, worldNormal, tint;
out vec4 result;

#include "light"

void main()
{
    vec3 n = normalize(worldNormal), toEye = eye.xyz - worldPoint;
    float distance = length(toEye);
    vec3 light = lightOn(tint, n, toEye / distance, 0.0, 0.03, sunlightAt(worldPoint, n));
    result = vec4(develop(withHaze(light, distance)), 1.0);
}
#endif
