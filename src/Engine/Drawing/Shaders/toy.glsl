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
out float height;   // from -1 at the body's foot to 1 at its top, as it lies in the world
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
    vec3 up = worldY.xyz / max(scale, 1e-5);
    height = dot(localPoint, up) / max(dot(extent, abs(up)), 1e-5);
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
in float height;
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
#ifndef ONLY_COLOR
#ifndef ONLY_FIGURE
    applyPattern(paint, int(pattern.x + 0.5));
#endif
    applyFigure(paint, int(pattern.y + 0.5));
#endif

    // Painted as toys are: a light top and a deep foot. What looks down is dark enough by itself.
    vec3 painted = mix(paint.color * (0.68 + 0.2 * paint.color), paint.color * 1.08 + 0.02, soft(-1.3, 0.9, height - min(n.y, 0.0)));

    float sunlight = sunlightAt(worldPoint, n);
    vec3 light = lightOn(painted, n, toEye, paint.gloss, looks.y, sunlight) + paint.color * looks.z + lampsOn(painted, n, worldPoint);

    // Round edges that look up catch a line of light.
    float bend = length(fwidth(n)) / max(length(fwidth(worldPoint)), 1e-5);
    light += skyLight.rgb * soft(1.8, 5.0, bend) * (0.25 + 0.75 * max(n.y, 0.0)) * (0.12 + 0.3 * looks.y) * sunlight;
    if (paint.gloss > 0.6)
    {
        float mirror = (paint.gloss - 0.5) * (0.12 + 0.9 * cube(1.0 - max(dot(n, toEye), 0.0)));
        light += mirroredSky(reflect(-toEye, n), 4.0) * mirror;
    }

    // Glass is clear where one looks straight through it, and bright at its edges.
    float alpha = tint.a;
    if (pattern.z > 0.0) alpha *= mix(1.0, 0.08 + 0.92 * pow(1.0 - max(dot(n, toEye), 0.0), 1.6), pattern.z);
    result = vec4(develop(withHaze(light, distance)) * alpha, alpha);
}
#endif
