// Meshes as they are: their texture in the colours of their vertices, without light.
#include "scene"

#pragma vertex
#include "mesh"
layout(location = 11) in vec4 _Color;

out vec4 vertexColor;
out vec2 place;

void main()
{
    vertexColor = color * _Color;
    place = uv;
    gl_Position = toScreen(toWorld(position));
}

#pragma fragment
in vec4 vertexColor;
in vec2 place;
out vec4 result;
uniform sampler2D _MainTex;

void main() { result = texture(_MainTex, place) * vertexColor; }
