// Trails that are lit as if they were round, and lie in the shadows of bodies.
#include "scene"

#pragma vertex
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 ribbonColor;
layout(location = 2) in vec2 ribbonUv;
layout(location = 3) in vec3 ribbonSide;
out vec4 color;
out vec2 uv;
out vec3 side;
out vec3 place;

void main()
{
    color = ribbonColor;
    uv = ribbonUv;
    side = ribbonSide;
    place = position;
    gl_Position = viewProjection * vec4(position, 1.0);
}

#pragma fragment
#include "light"
in vec4 color;
in vec2 uv;
in vec3 side;
in vec3 place;
out vec4 result;
uniform sampler2D _MainTex;
uniform float _ShadowBias;

void main()
{
    vec3 n = normalize(side + normalize(eye.xyz - place) * sqrt(max(1.0 - dot(side, side), 0.0)));
    result = litCard(texture(_MainTex, uv) * color, n, place, sunlightAt(place + sun.xyz * _ShadowBias, n));
}
