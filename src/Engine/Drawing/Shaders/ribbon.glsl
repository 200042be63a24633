// Trails and lines.
#include "scene"

#pragma vertex
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 ribbonColor;
layout(location = 2) in vec2 ribbonUv;
out vec4 color;
out vec2 uv;

void main()
{
    color = ribbonColor;
    uv = ribbonUv;
    gl_Position = viewProjection * vec4(position, 1.0);
}

#pragma fragment
in vec4 color;
in vec2 uv;
out vec4 result;
uniform sampler2D _MainTex;

void main() { result = texture(_MainTex, uv) * color; }
