// Toys of plastic, wood, tin and glass. See ToyMaterial.cs for the meaning of the values.
#include "scene"

#pragma vertex
#include "mesh"
layout(location = 11) in vec4 _Color;
layout(location = 12) in vec4 _SecondColor;   // w: how often the pattern repeats
layout(location = 13) in vec4 _ThirdColor;    // w: size of the figure
layout(location = 14) in vec4 _Surface;       // gloss, rim, glow, radius of edges
layout(location = 15) in vec4 _Pattern;       // pattern, figure, glass, figures round the axis

#ifndef DEPTH_ONLY
out vec3 worldPoint, worldNormal, localPoint, localNormal;
out vec2 surface;
out vec4 tint;
flat out vec3 extent, second, third;
flat out vec4 looks, pattern;
flat out vec2 counts;
#endif

void main()
{
    vec3 scale = scaleOfPlace();
    vec3 local = roundEdges(_Surface.w, scale);
    vec3 point = toWorld(local);
    gl_Position = toScreen(point);
#ifndef DEPTH_ONLY
    worldPoint = point;
    worldNormal = normalInWorld(scale);
    localPoint = (local - meshCenter) * scale;
    localNormal = normal;
    surface = uv;
    extent = meshHalf * scale;
    tint = vec4(toLinear(_Color.rgb * color.rgb), _Color.a * color.a);
    second = toLinear(_SecondColor.rgb);
    third = toLinear(_ThirdColor.rgb);
    looks = _Surface;
    pattern = _Pattern;
    counts = vec2(_SecondColor.w, _ThirdColor.w);
#endif
}

#pragma fragment
#ifdef DEPTH_ONLY
void main() { }
#else
in vec3 worldPoint, worldNormal, localPoint, localNormal;
in vec2 surface;
in vec4 tint;
flat in vec3 extent, second, third;
flat in vec4 looks, pattern;
flat in vec2 counts;
out vec4 result;

#include "light"
#include "patterns"

void main()
{
    vec3 n = normalize(worldNormal), toEye = eye.xyz - worldPoint;
    float distance = length(toEye);
    toEye /= distance;

    Paint paint = Paint(tint.rgb, looks.x);
    applyPattern(paint, int(pattern.x + 0.5));
    applyFigure(paint, int(pattern.y + 0.5));

    float sunlight = sunlightAt(worldPoint, n);
    vec3 light = lightOn(paint.color, n, toEye, paint.gloss, looks.y, sunlight) + paint.color * looks.z + lampsOn(paint.color, n, worldPoint);
    if (paint.gloss > 0.6)
    {
        float mirror = (paint.gloss - 0.5) * (0.12 + 0.9 * pow(1.0 - max(dot(n, toEye), 0.0), 3.0));
        light += toLinear(skyAt(reflect(-toEye, n), 4.0)) * mirror;
    }

    // Glass is clear where one looks straight through it, and bright at its edges.
    float alpha = tint.a;
    if (pattern.z > 0.0) alpha *= mix(1.0, 0.08 + 0.92 * pow(1.0 - max(dot(n, toEye), 0.0), 1.6), pattern.z);
    result = vec4(develop(withHaze(light, distance)) * alpha, alpha);
}
#endif
