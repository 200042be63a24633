// The least and the greatest depth of a tile along one axis. See ShadowMinMaxPass.cs.
#pragma vertex
#include "screen"

#pragma fragment
uniform sampler2D source;   // along x the shadow map, along y the result of that
uniform vec3 sourceSize;    // the last texel; z: texels a tile
uniform vec2 axis;
out vec2 result;

// So far do the soft samples of light.glsl reach beyond a tile.
const int Reach = 4;

void main()
{
    int tile = int(sourceSize.z);
    ivec2 along = ivec2(axis), first = ivec2(gl_FragCoord.xy) * (1 + along * (tile - 1));
    vec2 range = vec2(1.0, 0.0);
    for (int i = -Reach; i < tile + Reach; i++)
    {
        vec2 depths = texelFetch(source, clamp(first + along * i, ivec2(0), ivec2(sourceSize.xy)), 0).rg;
        range = vec2(min(range.x, depths.x), max(range.y, along.x == 1 ? depths.x : depths.y));
    }

    result = range;
}
