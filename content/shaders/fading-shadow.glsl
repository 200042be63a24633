// Only throws a shadow, which fades by leaving out more and more texels; the soft edge of shadows blurs them. See ShadowFader.cs.
#include "scene"

#pragma vertex
#include "mesh"
layout(location = 11) in vec4 _Alpha;
flat out float alpha;

void main()
{
    alpha = _Alpha.x;
    gl_Position = toScreen(toWorld(roundEdges(0.08, scaleOfPlace())));
}

#pragma fragment
flat in float alpha;
out vec4 result;

void main()
{
    if (alpha <= fract(dot(floor(gl_FragCoord.xy), vec2(0.7548777, 0.5698403)))) discard;
    result = vec4(alpha);
}
