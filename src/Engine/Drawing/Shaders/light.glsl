// The light of the toy world: a warm sun that wraps round bodies, soft light from sky and ground, bright rims.
uniform sampler2D skyMap;
uniform sampler2DShadow shadowMap;
uniform sampler2D shadowTiles;
uniform float receivesShadows;

// The painted sky in a direction; mirrored where the painting ends.
vec3 skyAt(vec3 direction, float blur)
{
    vec2 place = vec2(0.5 + atan(direction.x, direction.z) * skyLight.w, asin(clamp(direction.y, -1.0, 1.0)) * groundLight.w);
    place.x = 1.0 - abs(1.0 - mod(place.x, 2.0));
    return textureLod(skyMap, vec2(place.x, clamp(place.y, 0.002, 0.998)), blur).rgb;
}

// What a shining surface shows of the sky, as an amount of light.
vec3 mirroredSky(vec3 direction, float blur)
{
#ifdef LEAN
    return mix(haze.rgb, skyLight.rgb * vec3(0.3, 0.85, 1.4), clamp(direction.y * 6.0, 0.0, 1.0));
#else
    return toLinear(skyAt(direction, blur));
#endif
}

// 1 in the sun, 0 in full shadow. Five soft samples on a disc that is turned from pixel to pixel.
float sunlightAt(vec3 point, vec3 n)
{
    if (sun.w == 0.0 || receivesShadows < 0.5) return 1.0;
    vec3 at = (shadowMatrix * vec4(point + n * 0.07, 1.0)).xyz * 0.5 + 0.5;
    if (any(lessThan(at, vec3(0.0))) || any(greaterThan(at, vec3(1.0)))) return 1.0;
    at.z -= 0.0006;

#ifdef LEAN
    return mix(1.0, texture(shadowMap, at), sunColor.w);
#else
    if (shadowTiling.x > 0.5)
    {
        vec2 range = texelFetch(shadowTiles, ivec2(min(at.xy * shadowTiling.y / sun.w, shadowTiling.z)), 0).rg;
        if (at.z < range.x - shadowTiling.w) return 1.0;
        if (at.z > range.y + shadowTiling.w) return 1.0 - sunColor.w;
    }

    float turn = 6.2832 * fract(52.9829 * fract(dot(floor(gl_FragCoord.xy), vec2(0.06711, 0.00584))));
    vec2 a = vec2(cos(turn), sin(turn)) * sun.w * 3.0, b = vec2(-a.y, a.x) * 0.6;
    float lit = texture(shadowMap, at) * 1.5
        + texture(shadowMap, vec3(at.xy + a, at.z)) + texture(shadowMap, vec3(at.xy - a, at.z))
        + texture(shadowMap, vec3(at.xy + b, at.z)) + texture(shadowMap, vec3(at.xy - b, at.z));
    return mix(1.0, lit / 5.5, sunColor.w);
#endif
}

// Light on a surface of a linear colour, seen from a direction.
vec3 lightOn(vec3 albedo, vec3 n, vec3 toEye, float gloss, float rim, float sunlight)
{
    float facing = dot(n, sun.xyz);
    float wrapped = clamp((facing + 0.3) / 1.3, 0.0, 1.0);
    float direct = wrapped * wrapped * mix(sunlight, 1.0, soft(0.0, -0.4, facing));
    vec3 ambient = mix(groundLight.rgb, skyLight.rgb, n.y * 0.5 + 0.5) * mix(0.78, 1.0, sunlight);
    vec3 light = albedo * (sunColor.rgb * direct + ambient);

    float aligned = max(dot(n, normalize(sun.xyz + toEye)), 0.0), sharpness = mix(12.0, 180.0, gloss);
#ifdef LEAN
    float sheen = cube(max(1.0 - (1.0 - aligned) * sharpness / 3.5, 0.0));
#else
    float sheen = pow(aligned, sharpness);
#endif
    light += sunColor.rgb * sunlight * sheen * gloss * 0.85;
    float edge = cube(1.0 - max(dot(n, toEye), 0.0));
    return light + skyLight.rgb * 1.4 * edge * (rim + 0.35 * gloss) * (0.5 + 0.5 * n.y);
}

// What small lights near a surface add to its colour; nothing in a lean picture.
vec3 lampsOn(vec3 albedo, vec3 n, vec3 point)
{
    vec3 light = vec3(0.0);
#ifndef LEAN
    for (int i = 0; i < int(view.y); i++)
    {
        vec3 way = lampPlaces[i].xyz - point;
        float distance = length(way), near = max(1.0 - distance / lampPlaces[i].w, 0.0);
        light += lampColors[i].rgb * near * near * (0.3 + 0.7 * max(dot(n, way / max(distance, 1e-4)), 0.0));
    }
#endif

    return albedo * light;
}

vec3 withHaze(vec3 light, float distance)
{
    return mix(light, haze.rgb, 1.0 - exp(-max(distance - haze.w, 0.0) * view.x));
}

// From amounts of light to a colour on the screen: highlights roll off, and colours stay rich.
vec3 develop(vec3 light)
{
    vec3 c = toScreenColor(light / (1.0 + max(light - 0.72, 0.0) * 0.75));
    return clamp(mix(vec3(dot(c, vec3(0.3, 0.59, 0.11))), c, 1.16), 0.0, 1.0);
}

// A premultiplied colour of the screen, as a dull surface of that colour looks in the light.
vec4 litCard(vec4 color, vec3 n, vec3 point, float sunlight)
{
    vec3 albedo = toLinear(color.rgb / max(color.a, 1e-3));
    vec3 light = lightOn(albedo, n, normalize(eye.xyz - point), 0.0, 0.0, sunlight) + lampsOn(albedo, n, point);
    return vec4(develop(light) * color.a, color.a);
}
