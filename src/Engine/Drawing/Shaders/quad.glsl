// Sprites and particles as they are.
#include "scene"

#pragma vertex
#include "quad-place"

void main() { placeQuad(); }

#pragma fragment
in vec4 color;
in vec2 uv;
out vec4 result;
uniform sampler2D _MainTex;

void main() { result = texture(_MainTex, uv) * color; }
