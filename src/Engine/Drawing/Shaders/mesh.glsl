// The inputs of meshes and their places in the world, for vertex shaders. The numbers stand in MeshInputs.cs, too.
#ifdef DEPTH_ONLY
uniform mat4 depthProjection;
#endif

// The box round the mesh, before it is scaled.
uniform vec3 meshCenter;
uniform vec3 meshHalf;

layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 3) in vec4 color;
layout(location = 4) in vec2 uv;
layout(location = 7) in vec4 inset;
layout(location = 8) in vec4 worldX;
layout(location = 9) in vec4 worldY;
layout(location = 10) in vec4 worldZ;

// The object's scale along each of its axes.
vec3 scaleOfPlace()
{
    return vec3(
        length(vec3(worldX.x, worldY.x, worldZ.x)),
        length(vec3(worldX.y, worldY.y, worldZ.y)),
        length(vec3(worldX.z, worldY.z, worldZ.z)));
}

vec3 toWorld(vec3 point)
{
    vec4 p = vec4(point, 1.0);
    return vec3(dot(worldX, p), dot(worldY, p), dot(worldZ, p));
}

// Edges keep their radius in the world, whatever the scale; for meshes made for it.
vec3 roundEdges(float radius, vec3 scale)
{
    float most = 0.5 * min(scale.x, min(scale.y, scale.z));
    return position + inset.xyz * min(radius, most) / max(scale, 1e-5);
}

vec3 normalInWorld(vec3 scale)
{
    vec3 n = normal / (inset.w > 0.5 ? scale : scale * scale);
    return normalize(vec3(dot(worldX.xyz, n), dot(worldY.xyz, n), dot(worldZ.xyz, n)));
}

vec4 toScreen(vec3 worldPoint)
{
#ifdef DEPTH_ONLY
    // A trifle farther away: what is drawn over it comes from another program, which may round differently.
    vec4 place = depthProjection * vec4(worldPoint, 1.0);
    place.z += 2e-6 * place.w;
    return place;
#else
    return viewProjection * vec4(worldPoint, 1.0);
#endif
}
