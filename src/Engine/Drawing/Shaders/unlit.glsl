// Meshes as they are: their texture in the colours of their vertices, without light.
#include "scene"

#pragma vertex
#include "mesh"
layout(location = 11) in vec4 _Color;
layout(location = 12) in vec4 _Tile;  // of particles: the corner of their picture, and its size less 1

out vec4 vertexColor;
out vec2 place;

void main()
{
    vertexColor = color * _Color;
    place = _Tile.xy + uv * (1.0 + _Tile.zw);
    gl_Position = toScreen(toWorld(position));
}

#pragma fragment
in vec4 vertexColor;
in vec2 place;
out vec4 result;
uniform sampler2D _MainTex;

void main() { result = texture(_MainTex, place) * vertexColor; }
