// A shell of light around an enchanted toy: bright at its outline, with bands that run upwards.
#include "scene"

#pragma vertex
#include "mesh"
layout(location = 11) in vec4 _FairyIntensity;
layout(location = 12) in vec4 _FairyCenter;     // of the mesh, in its own space
layout(location = 13) in vec4 _FairyExtents;    // half its size in the world
uniform float _FairyWidth;

out vec3 inBox, worldPoint, worldNormal;
flat out float intensity;

void main()
{
    vec3 scale = scaleOfPlace();
    vec3 point = roundEdges(0.1, scale);
    intensity = _FairyIntensity.x;
    inBox = (point - _FairyCenter.xyz) * scale / max(_FairyExtents.xyz, 1e-4);
    worldNormal = normalInWorld(scale);
    worldPoint = toWorld(point) + worldNormal * _FairyWidth * (0.3 + 0.7 * intensity);
    gl_Position = toScreen(worldPoint);
}

#pragma fragment
in vec3 inBox, worldPoint, worldNormal;
flat in float intensity;
uniform vec4 _RimColor;
uniform vec4 _CoreColor;
out vec4 result;

void main()
{
    // Flat faces have no grazing angle, so the edges of the box count as outline, too.
    vec3 d = abs(inBox);
    float middle = d.x + d.y + d.z - max(d.x, max(d.y, d.z)) - min(d.x, min(d.y, d.z));
    float grazing = 1.0 - abs(dot(normalize(worldNormal), normalize(eye.xyz - worldPoint)));
    float rim = max(soft(0.25, 0.8, grazing), soft(0.7, 1.0, middle));
    float band = soft(0.6, 1.0, sin((worldPoint.y + 0.5 * worldPoint.x) * 3.0 - eye.w * 7.0));
    float amount = intensity * clamp(0.36 + 0.6 * rim + 0.25 * band, 0.0, 1.0);
    result = vec4(mix(_CoreColor.rgb, _RimColor.rgb, max(rim, band)) * amount, 0.7 * amount);
}
