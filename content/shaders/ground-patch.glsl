// A heap of the ground that it stands on: shaped and shaded by a picture, painted with what the ground shows behind it.
#include "scene"

#pragma vertex
#include "mesh"
out vec3 worldPoint;
out vec2 place;

void main()
{
    worldPoint = toWorld(position);
    place = uv;
    gl_Position = toScreen(worldPoint);
}

#pragma fragment
#ifdef DEPTH_ONLY
void main() { }
#else
in vec3 worldPoint;
in vec2 place;
out vec4 result;
uniform sampler2D _MainTex;
uniform vec4 _Color = vec4(1.0);
uniform vec4 _ShadowColor;
uniform vec4 _GroundPatchFloor;     // x: its height; y: how much painted shadows cover
uniform vec4 _GroundPatchPole;      // xy: its place from above; z: its radius
uniform float _GroundPatchDebug;

#include "light"
#include "ground-painting"

void main()
{
    vec4 shape = texture(_MainTex, place);
    shape.rgb /= max(shape.a, 0.01);
    vec3 toPoint = worldPoint - eye.xyz;
    vec3 floorPoint = eye.xyz + toPoint * max((_GroundPatchFloor.x - eye.y) / min(toPoint.y, -1e-4), 0.0);
    vec3 painting = paintingAt(floorPoint);

    // The pole keeps the light from what lies close to it.
    float gap = distance(worldPoint.xz, _GroundPatchPole.xy) - _GroundPatchPole.z;
    float shade = mix(0.82, 1.0, soft(0.0, 0.7, gap));

    // Its foot has the colour of the floor.
    float height = worldPoint.y - _GroundPatchFloor.x;
    vec3 tint = mix(vec3(1.0), shape.rgb * shade, soft(0.0, 0.25, height));
    float sunlight = sunlightAt(worldPoint, vec3(0.0, 1.0, 0.0));
    vec3 color = toLinear(painting * _Color.rgb * tint);
    vec3 light = lightOn(color, vec3(0.0, 1.0, 0.0), -normalize(toPoint), 0.0, 0.0, mix(sunlight, 1.0, _GroundPatchFloor.y));
    light = mix(light, toLinear(_ShadowColor.rgb), (1.0 - sunlight) * _GroundPatchFloor.y);
    vec3 seen = develop(withHaze(light, length(toPoint)));

    if (_GroundPatchDebug > 3.5) discard;
    else if (_GroundPatchDebug > 2.5) seen = vec3(sunlight);
    else if (_GroundPatchDebug > 1.5) seen = painting;
    else if (_GroundPatchDebug > 0.5) seen = shape.rgb;

    // Beside the pole the heap runs out over the floor, instead of being cut off by it in a straight line.
    float foot = mix(-0.16, 0.05, soft(0.0, 0.5, gap));
    float alpha = shape.a * _Color.a * soft(foot, foot + 0.16, height);
    result = vec4(seen * alpha, alpha);
}
#endif
