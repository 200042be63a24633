// The cells of a sprite that bones bend. They are no parallelograms: custom1 moves two opposite corners one way, the others back.
#include "scene"

#pragma vertex
#include "quad-place"

void main()
{
    placeQuad();
    float side = gl_VertexID == 0 || gl_VertexID == 3 ? 1.0 : -1.0;
    gl_Position += viewProjection * vec4(custom1.xyz * side, 0.0);
}

#pragma fragment
in vec4 color;
in vec2 uv;
out vec4 result;
uniform sampler2D _MainTex;

void main() { result = texture(_MainTex, uv) * color; }
