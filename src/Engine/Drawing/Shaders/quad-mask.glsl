// The shape of a sprite, for masks.
#include "scene"

#pragma vertex
#include "quad-place"

void main()
{
    placeQuad();
    color = quadColor;  // a threshold, which doesn't fade
}

#pragma fragment
in vec4 color;
in vec2 uv;
out vec4 result;
uniform sampler2D _MainTex;

// The quad's opacity is the least that counts.
void main()
{
    if (texture(_MainTex, uv).a < color.a) discard;
    result = vec4(1.0);
}
