// Shows the painted sky behind everything.
#include "scene"

#pragma vertex
#include "screen"

#pragma fragment
in vec2 uv;
out vec4 result;
uniform mat4 toWorld;

#include "light"

void main()
{
    vec4 far = toWorld * vec4(uv * 2.0 - 1.0, 1.0, 1.0);
    result = vec4(skyAt(normalize(far.xyz / far.w - eye.xyz), 0.0), 1.0);
}
