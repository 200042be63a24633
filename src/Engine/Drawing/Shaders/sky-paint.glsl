// Paints the sky: a gradient, the sun with its rays, and round clouds with flat feet.
#include "scene"

#pragma vertex
#include "screen"

#pragma fragment
in vec2 uv;
out vec4 result;
uniform vec4 top, middle, horizon, cloudColor, cloudShade;
uniform vec4 amounts;      // clouds, rays, the sun's place
uniform float proportion;  // width of the span by its height
uniform float headroom;    // height of the painting by that of the span

float random(float seed) { return random(vec2(floor(seed * 100.0 + 0.5), 0.0)); }

// Opacity and shade of one cloud of the given width that stands on a point.
vec2 cloud(vec2 p, float width, float seed)
{
    if (abs(p.x) > width * 0.62 || p.y < -0.01 || p.y > width * 0.5) return vec2(0.0);
    float distance = 1e3, lit = 0.0;
    for (int i = 0; i < 5; i++)
    {
        float along = (float(i) - 2.0) / 2.0;
        float size = width * (0.2 - 0.1 * along * along + 0.05 * random(seed + float(i)));
        vec2 middle = vec2(along * width * 0.34 + (random(seed * 3.0 + float(i)) - 0.5) * width * 0.08, size * 0.75);
        distance = min(distance, length(p - middle) - size);
        lit = max(lit, soft(size * 1.15, size * 0.6, length(p - middle - size * vec2(-0.15, 0.3))));
    }

    // The foot is flat, with soft corners.
    float corner = width * 0.05;
    distance = length(max(vec2(distance, -p.y) + corner, 0.0)) - corner;
    return vec2(soft(0.002, -0.002, distance), 0.5 * lit + 0.5 * clamp(p.y / (width * 0.25), 0.0, 1.0));
}

void main()
{
    // Both axes in heights of the span.
    vec2 at = vec2((uv.x - 0.5) * proportion, uv.y * headroom);
    vec3 c = mix(horizon.rgb, middle.rgb, soft(0.0, 0.45, at.y));
    c = mix(c, top.rgb, soft(0.3, 1.0, at.y));

    vec2 toSun = at - amounts.zw;
    float far = length(toSun), angle = atan(toSun.y, toSun.x);
    float rays = soft(0.3, 0.8, 0.5 + 0.5 * sin(angle * 14.0 + sin(angle * 5.0) * 1.5));
    float shine = amounts.y * soft(headroom * 0.98, 0.9, at.y);
    c = mix(c, vec3(1.0, 0.99, 0.9), shine * (0.95 * exp(-far * far * 220.0) + 0.55 * exp(-far * 6.0) + 0.25 * rays * exp(-far * 2.2)));

    // Far clouds stand low and small, near ones high and large; none crowd together.
    int count = int(amounts.x * 5.0 * proportion + 0.5);
    for (int i = 0; i < count; i++)
    {
        float seed = float(i) * 1.37, near = fract(float(i) * 0.7549 + 0.3);
        vec2 place = vec2(((float(i) + 0.6 * random(seed + 2.0)) / float(count) - 0.5) * proportion, 0.15 + near * 0.36);
        vec2 look = cloud(at - place, 0.13 + near * 0.17 + random(seed + 5.0) * 0.1, seed);
        vec3 body = mix(cloudShade.rgb, cloudColor.rgb, soft(0.0, 0.8, look.y));
        c = mix(c, body, look.x * mix(0.75, 1.0, near));
    }

    result = vec4(c, 1.0);
}
