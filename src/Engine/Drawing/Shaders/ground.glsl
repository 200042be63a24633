// Sand or grass: calm behind the toys, with a little life. See GroundMaterial.cs.
#include "scene"
#include "shore"

#pragma vertex
#include "mesh"

out vec3 worldPoint, worldNormal;
flat out float size;

void main()
{
    vec3 scale = scaleOfPlace();
    size = scale.y;
    worldPoint = toWorld(position);
    worldNormal = normalInWorld(scale);
    if (_ShoreWidth > 0.0) worldPoint.y -= size * _ShoreWidth * 0.35 * soft(0.0, 1.0, beyondShore(worldPoint.xz / size) / _ShoreWidth);
    gl_Position = toScreen(worldPoint);
}

#pragma fragment
#ifdef DEPTH_ONLY
void main() { }
#else
in vec3 worldPoint, worldNormal;
flat in float size;
out vec4 result;
uniform vec4 _Color = vec4(1.0);
uniform vec4 _SecondColor;
uniform vec4 _WetColor;
uniform vec4 _ShadowColor;
uniform float _ShadowAlpha;
#if defined(ONLY_GRASS)
const float _Grass = 1.0;
#elif defined(ONLY_SAND)
const float _Grass = 0.0;
#else
uniform float _Grass;
#endif
uniform float _Stripes;
uniform vec4 _Clearing, _ClearingColor;
uniform float _DetailSize = 1.0;

#include "light"

float cloudy(vec2 p)
{
    vec2 cell = floor(p), at = fract(p);
    at = at * at * (3.0 - 2.0 * at);
    return mix(mix(random(cell), random(cell + vec2(1.0, 0.0)), at.x), mix(random(cell + vec2(0.0, 1.0)), random(cell + 1.0), at.x), at.y);
}

// A tuft of three blades in some of the cells.
float tuft(vec2 p, float blur)
{
    vec2 cell = floor(p), at = fract(p) - 0.5;
    if (random(cell) < 0.72) return 0.0;
    at += (vec2(random(cell + 5.0), random(cell + 9.0)) - 0.5) * 0.5;
    at.y += 0.1;
    float blades = 0.0;
    for (int i = -1; i <= 1; i++)
    {
        float lean = float(i) * 0.5, height = i == 0 ? 0.22 : 0.15;
        float along = clamp(at.y / height, 0.0, 1.0);
        float width = 0.028 * (1.0 - along) + 0.004;
        float side = abs(at.x - float(i) * 0.035 - lean * at.y) - width;
        blades = max(blades, soft(blur, -blur, side) * step(0.0, at.y) * step(at.y, height));
    }

    return blades;
}

void main()
{
    vec3 n = normalize(worldNormal), toEye = eye.xyz - worldPoint;
    float distance = length(toEye);
    toEye /= distance;
    vec2 place = worldPoint.xz / _DetailSize;
    float blur = max(fwidth(place.x), fwidth(place.y) * 0.5), near = soft(0.25, 0.03, blur);

    vec3 first = toLinear(_Color.rgb), second = toLinear(_SecondColor.rgb), color;
    if (_Grass > 0.5)
    {
        // Broad stripes towards the horizon, as after mowing, and darker tufts.
        float patches = cloudy(place * vec2(0.16, 0.22));
        float stripe = soft(-0.15, 0.15, sin(worldPoint.x / _DetailSize * 1.1));
        color = mix(first, second, _Stripes * stripe + (0.85 - _Stripes) * patches);
        color = mix(color, second * 0.45, 0.6 * near * tuft(place * 0.9, blur));
        if (_Clearing.z > 0.0)
        {
            float edge = length((worldPoint.xz - _Clearing.xy) / _Clearing.zw) + 0.25 * patches + 0.02 * sin(place.x * 2.3) * sin(place.y * 1.7);
            color = mix(color * mix(1.0, 0.8, soft(1.25, 1.1, edge)), toLinear(_ClearingColor.rgb) * (0.85 + 0.25 * patches), soft(1.12, 1.08, edge));
        }
    }
    else
    {
        float ripple = sin(place.y * 7.0 + sin(place.x * 1.7) * 1.4 + cloudy(place * 0.6) * 5.0);
        color = mix(first, second, 0.5 * cloudy(place * 0.3) + 0.09 * near * ripple);
        color *= 1.0 - 0.07 * near * random(floor(place * 38.0));
    }

    float gloss = 0.0;
    if (_ShoreWidth > 0.0)
    {
        float wet = soft(-0.9, -0.2, beyondShore(worldPoint.xz / size));
        color = mix(color, toLinear(_WetColor.rgb), wet);
        gloss = 0.35 * wet;
    }

    float sunlight = sunlightAt(worldPoint, n);
    vec3 light = lightOn(color, n, toEye, gloss, 0.0, mix(sunlight, 1.0, _ShadowAlpha));
    light = mix(light, toLinear(_ShadowColor.rgb), (1.0 - sunlight) * _ShadowAlpha) + lampsOn(color, n, worldPoint);
    result = vec4(develop(withHaze(light, distance)), 1.0);
}
#endif
