// The inputs of sprites and particles; see Quad.cs. Include it in the vertex part and call placeQuad().
layout(location = 0) in vec3 center;
layout(location = 1) in vec4 quadColor;
layout(location = 2) in vec3 right;
layout(location = 3) in vec3 up;
layout(location = 4) in vec4 part;

// Particles have these for shaders that use them. An effect's streams may put other numbers in their place.
layout(location = 5) in vec4 custom1;
layout(location = 6) in vec4 custom2;
layout(location = 7) in vec4 motion;  // velocity; w: life from 0 to 1

out vec4 color;
out vec2 uv;

void placeQuad()
{
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    color = quadColor;
    uv = mix(part.xy, part.zw, corner);
    corner = corner * 2.0 - 1.0;
    vec3 place = center + right * corner.x + up * corner.y;
    gl_Position = viewProjection * vec4(place, 1.0);
    if (eye.y <= ground.x) return;

    // What sinks below the floor fades until the last of it is under there.
    color *= clamp(1.0 + (center.y - ground.x) / max(abs(right.y) + abs(up.y), 0.001), 0.0, 1.0);

    // A corner below the floor gets the depth of the floor in front of it, which would hide it otherwise.
    if (place.y >= ground.x) return;
    vec4 onFloor = viewProjection * vec4(mix(eye.xyz, place, (eye.y - ground.x) / (eye.y - place.y)), 1.0);
    gl_Position.z = onFloor.z / onFloor.w * gl_Position.w;
}
