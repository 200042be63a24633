// A smooth tube that looks twisted of strands. Its texture coordinates count strands: around it in u, along it in v.
#include "scene"

#pragma vertex
#include "mesh"
layout(location = 11) in vec4 _Color;
layout(location = 12) in vec4 _GrooveColor;
layout(location = 13) in vec4 _Gloss;

#ifndef DEPTH_ONLY
out vec3 worldPoint, worldNormal;
out float strand;
flat out vec4 paint, groove;
#endif

void main()
{
    vec3 point = toWorld(position);
    gl_Position = toScreen(point);
#ifndef DEPTH_ONLY
    worldPoint = point;
    worldNormal = normalInWorld(scaleOfPlace());
    strand = uv.x + uv.y;
    paint = vec4(toLinear(_Color.rgb), _Gloss.x);
    groove = vec4(toLinear(_GrooveColor.rgb), 1.0);
#endif
}

#pragma fragment
#ifdef DEPTH_ONLY
void main() { }
#else
in vec3 worldPoint, worldNormal;
in float strand;
flat in vec4 paint, groove;
out vec4 result;

#include "light"

void main()
{
    vec3 n = normalize(worldNormal), toEye = eye.xyz - worldPoint;
    // Grooves finer than the pixels would flicker, so they fade into an even tone.
    float depth = mix(soft(0.15, 0.5, abs(fract(strand) - 0.5)), 0.35, soft(0.25, 0.6, fwidth(strand)));
    vec3 albedo = mix(paint.rgb, groove.rgb, depth);
    vec3 light = lightOn(albedo, n, normalize(toEye), paint.a, 0.3, sunlightAt(worldPoint, n)) + lampsOn(albedo, n, worldPoint);
    result = vec4(develop(withHaze(light, length(toEye))), 1.0);
}
#endif
