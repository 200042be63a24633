// Imprints on flat sand: a dark hollow with a bright lip. The tile that the uv lies in says which; see SandGround.Decals.cs.
#include "scene"

#pragma vertex
#include "mesh"
layout(location = 2) in vec4 tangent;
layout(location = 5) in vec2 uv2;
out vec2 tiles;
flat out vec2 right, radii;
flat out float opacity;

void main()
{
    tiles = uv * vec2(3.0, 2.0);
    right = tangent.xz;
    radii = uv2;
    opacity = color.a;
    gl_Position = toScreen(toWorld(position));
}

#pragma fragment
#ifdef DEPTH_ONLY
void main() { }
#else
in vec2 tiles;
flat in vec2 right, radii;
flat in float opacity;
out vec4 result;
uniform vec4 _Color, _LipColor;

// Half sizes within the tile, and how round the corners are: bowl, slab, ridge, pit, trough, skid.
const vec3 shapes[6] = vec3[](
    vec3(0.62, 0.62, 1.0), vec3(0.62, 0.62, 0.25), vec3(0.66, 0.3, 0.6), vec3(0.38, 0.38, 0.8), vec3(0.61, 0.3, 1.0), vec3(0.55, 0.75, 1.0));

void main()
{
    vec3 shape = shapes[clamp(int(tiles.x) + 3 * (1 - int(tiles.y)), 0, 5)];
    vec2 at = (fract(tiles) * 2.0 - 1.0) * radii, size = shape.xy * radii;
    float unit = min(size.x, size.y), corner = unit * shape.z;
    vec2 outside = abs(at) - size + corner;
    float edge = (length(max(outside, 0.0)) + min(max(outside.x, outside.y), 0.0) - corner) / unit;

    // The wall on the sun's side lies in shade.
    float towardsSun = dot(normalize(at.x * right + at.y * vec2(-right.y, right.x) + 1e-5), sun.xz);
    float hollow = soft(0.05, -0.2, edge) * (0.75 + 0.35 * towardsSun), lip = soft(0.16, 0.0, abs(edge - 0.14));
    result = (vec4(_Color.rgb, 1.0) * hollow + vec4(_LipColor.rgb, 1.0) * lip * (1.0 - hollow)) * opacity;
}
#endif
