// Desert sand that can be dug: wind ripples where it is untouched, darker in its hollows, paler on its heaps. See SandTerrain.cs.
#include "scene"

#pragma vertex
#include "mesh"
out vec3 worldPoint, worldNormal, tint;

#include "ground-painting"

void main()
{
    worldPoint = toWorld(position);
    worldNormal = normal;
#ifdef LEAN
    tint = vec3(1.0);
#else
    tint = paintingAt(worldPoint);
#endif
    gl_Position = toScreen(worldPoint);
}

#pragma fragment
#ifdef DEPTH_ONLY
void main() { }
#else
in vec3 worldPoint, worldNormal, tint;
out vec4 result;
uniform vec4 _Color, _SecondColor, _DugColor, _ShadowColor;
uniform vec4 _GroundPatchFloor;     // x: its height; y: how much painted shadows cover
uniform vec4 _SandTerrainEye;       // w: 1 if the camera has no perspective
uniform vec4 _SandTerrainEyeForward;

#include "light"

void main()
{
    vec3 toEye = _SandTerrainEye.xyz - worldPoint;
    float distance = length(toEye), rise = worldPoint.y - _GroundPatchFloor.x;
    toEye = mix(toEye / distance, -_SandTerrainEyeForward.xyz, _SandTerrainEye.w);

    // Broad drifts, and ripples that wind across them.
    vec2 p = worldPoint.xz;
    float drift = sin(p.y * 0.13 + 1.6 * sin(p.x * 0.11 + p.y * 0.03));
    float phase = p.y * 3.4 + p.x * 0.7 + 1.3 * sin(p.x * 0.8 + p.y * 0.35) + 4.0 * drift;
    float ripple = sin(phase) * soft(1.6, 0.5, fwidth(phase)) * soft(0.08, 0.0, abs(rise)) * (0.6 + 0.4 * drift);

    vec3 color = mix(_Color.rgb, _SecondColor.rgb, 0.24 + 0.2 * drift + 0.2 * ripple);
    color = mix(color, _DugColor.rgb, 0.75 * soft(0.0, -0.16, rise)) + 0.07 * soft(0.0, 0.2, rise);
    color = toLinear(min(color, 1.0) * tint);

    // Slopes are shaded as if they were steeper, since the camera sees them at a flat angle.
    vec3 n = normalize(worldNormal * vec3(1.5, 1.0, 1.5));
    float sunlight = sunlightAt(worldPoint, n);
    vec3 light = lightOn(color, n, toEye, 0.0, 0.0, mix(sunlight, 1.0, _GroundPatchFloor.y));
    light = mix(light, toLinear(_ShadowColor.rgb), (1.0 - sunlight) * _GroundPatchFloor.y) + lampsOn(color, n, worldPoint);
    result = vec4(develop(withHaze(light, distance)), 1.0);
}
#endif
