// Three steps: pick what is bright, spread it along one axis, add it to the picture.
#pragma vertex
#include "screen"

#pragma fragment
in vec2 uv;
out vec4 result;
uniform sampler2D source;
uniform vec2 offset;
uniform float strength;

void main()
{
#if defined(PICK)
    vec3 c = texture(source, uv).rgb;
    float bright = clamp((max(c.r, max(c.g, c.b)) + min(c.r, min(c.g, c.b))) * 2.5 - 4.0, 0.0, 1.0);
    result = vec4(c * bright * bright * (3.0 - 2.0 * bright), 1.0);
#elif defined(SPREAD)
    result = texture(source, uv) * 0.227027
        + (texture(source, uv + offset * 1.3846) + texture(source, uv - offset * 1.3846)) * 0.3162162
        + (texture(source, uv + offset * 3.2308) + texture(source, uv - offset * 3.2308)) * 0.0702703;
#else
    result = vec4(texture(source, uv).rgb * strength, 0.0);
#endif
}
