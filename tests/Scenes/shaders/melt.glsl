// A picture that is eaten away, grain by grain; the effect's first number says how much is gone.
#include "scene"

#pragma vertex
#include "quad-place"
out float gone;

void main()
{
    placeQuad();
    gone = custom1.x;
}

#pragma fragment
in vec4 color;
in vec2 uv;
in float gone;
out vec4 result;
uniform sampler2D _MainTex;

void main()
{
    float grain = fract(sin(dot(floor(uv * 700.0), vec2(12.9898, 78.233))) * 43758.5453);
    float edge = soft(gone, gone + 0.12, grain * 0.88 + 0.12);
    result = texture(_MainTex, uv) * color * edge;
}
