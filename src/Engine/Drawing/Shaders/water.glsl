// Sunny water with waves, a mirrored sky and foam along the shore. See WaterMaterial.cs.
#include "scene"
#include "shore"

#pragma vertex
#include "mesh"
uniform vec4 _WaveA, _WaveB;   // direction, length, height

out vec3 worldPoint;
flat out float size;

float wave(vec2 place, vec4 w)
{
    return w.w * sin(dot(place, normalize(w.xy + 1e-5)) * 6.2832 / max(w.z, 0.01) + eye.w * 1.3);
}

void main()
{
    worldPoint = toWorld(position);
    size = scaleOfPlace().y;
    worldPoint.y += wave(worldPoint.xz, _WaveA) + wave(worldPoint.xz, _WaveB);
    gl_Position = toScreen(worldPoint);
}

#pragma fragment
#ifdef DEPTH_ONLY
void main() { }
#else
in vec3 worldPoint;
flat in float size;
out vec4 result;
uniform vec4 _Color = vec4(1.0);
uniform vec4 _DeepColor;
uniform vec4 _FoamColor = vec4(1.0);
uniform float _DeepAt = 20.0;      // units from the shore, or from the viewer on open water
uniform float _RippleSize = 1.0;
uniform float _Opacity = 0.95;

#include "light"

// A wave that is no wider than two pixels would flicker.
float ripple(float phase, float height)
{
    return height * cos(phase) * soft(1.8, 0.4, fwidth(phase));
}

void main()
{
    vec3 toEye = eye.xyz - worldPoint;
    float distance = length(toEye), time = eye.w;
    toEye /= distance;
    vec2 p = worldPoint.xz / _RippleSize;

    // The slope of waves of three sizes, bent so that they don't line up.
    vec2 bend = 1.7 * sin(p.yx * 0.31 + vec2(0.2, 0.13) * time) + 0.9 * sin(p.yx * vec2(0.83, 0.71));
    vec2 slope = vec2(
        ripple(p.x * 0.6 + p.y * 0.9 + bend.y + time * 0.8, 0.5) + ripple(p.x * 2.1 + p.y * 0.7 + bend.x + time * 1.4, 1.0) + ripple(p.x * 4.3 - p.y * 2.9 + bend.y - time * 1.9, 0.7),
        ripple(p.y * 0.8 - p.x * 0.4 + bend.x + time * 0.7, 0.5) + ripple(p.y * 2.6 - p.x * 0.5 + bend.y + time * 1.1, 1.0) + ripple(p.y * 5.2 + p.x * 2.4 + bend.x + time * 2.1, 0.7));
    vec3 n = normalize(vec3(-slope.x, 16.0 + distance * 0.2 / _RippleSize, -slope.y));

    float beyond = _ShoreWidth > 0.0 ? beyondShore(worldPoint.xz / size) : worldPoint.z - eye.z;
    float depth = soft(0.0, 1.0, beyond / _DeepAt);
    vec3 body = mix(toLinear(_Color.rgb), toLinear(_DeepColor.rgb), depth);

    // Light nets on shallow ground.
    float net = abs(sin(p.x * 1.9 + sin(p.y * 1.6 + time * 0.7) * 1.5) + sin(p.y * 2.3 + sin(p.x * 1.7 - time * 0.6) * 1.4));
    body += body * 0.35 * soft(0.35, 0.0, net) * (1.0 - depth);

    float sunlight = sunlightAt(worldPoint, vec3(0.0, 1.0, 0.0));
    float mirror = min(0.03 + 0.97 * pow(1.0 - max(dot(n, toEye), 0.0), 5.0), 0.55);
    vec3 reflected = reflect(-toEye, n);
    reflected.y = abs(reflected.y) + 0.04;
    vec3 light = mix(body * mix(0.7, 1.0, sunlight), mirroredSky(reflected, 5.0), mirror);
    light += sunColor.rgb * sunlight * 0.5 * soft(0.975, 0.995, dot(n, normalize(sun.xyz + toEye)));

    float foam = 0.0, opacity = _Opacity;
    if (_ShoreWidth > 0.0)
    {
        // One wave runs up the sand, a thinner one follows it.
        float edge = beyond - 0.25 + 0.25 * sin(time * 0.8 + p.x * 0.35) + 0.06 * sin(p.x * 5.0 + time) + 0.05 * sin(p.x * 11.0 - time * 1.3);
        foam = soft(0.55, 0.2, abs(edge - 0.3)) + 0.6 * soft(0.22, 0.05, abs(edge - 1.7 - 0.2 * sin(p.x * 2.0 + time * 0.7)));
        opacity = clamp(mix(0.5, _Opacity, soft(0.0, 2.5, edge)) + foam, 0.0, 1.0) * soft(-0.02, 0.1, edge);
    }
    else
    {
        // Short bright strokes on open water.
        vec2 cell = vec2(p.x * 0.35, p.y * 1.1), at = fract(cell) - 0.5;
        float chance = random(floor(cell));
        float stroke = 0.035 - abs(at.y + 0.06 * sin(at.x * 9.0 + time)) ;
        foam = 0.5 * step(0.8, chance) * soft(0.0, 0.02, stroke) * soft(0.42, 0.2, abs(at.x)) * soft(60.0, 20.0, distance / _RippleSize);
    }

    light = mix(light, toLinear(_FoamColor.rgb) * mix(0.75, 1.0, sunlight), clamp(foam, 0.0, 1.0) * 0.9);
    result = vec4(develop(withHaze(light, distance)) * opacity, opacity);
}
#endif
