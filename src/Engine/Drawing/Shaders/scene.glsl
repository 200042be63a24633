// What belongs to a camera's whole picture; filled by SceneBlock.cs. Colours of light are linear.
layout(std140) uniform Scene
{
    mat4 viewProjection;
    mat4 shadowMatrix;
    vec4 eye;          // the camera's place; w: Time.SinceScene
    vec4 sun;          // towards the sun; w: size of a texel of the shadow map, 0 without shadows
    vec4 sunColor;     // w: how dark shadows are
    vec4 skyLight;     // from above; w: paintings of the sky a radian, sideways
    vec4 groundLight;  // from below; w: the same upwards
    vec4 haze;         // w: where it begins
    vec4 view;         // x: how fast the haze thickens; y: number of lamps; zw: size of the viewport in pixels
    vec4 shadowTiling; // x: 1 if the shadow map has tiles; y: tiles a texel; z: the last tile; w: a margin of depth
    vec4 ground;       // x: the height of the floor that particles lie on
    vec4 lampPlaces[8];  // w: how far they reach
    vec4 lampColors[8];
};

// The usual function with the ends in any order.
float soft(float from, float to, float x)
{
    float t = clamp((x - from) / (to - from), 0.0, 1.0);
    return t * t * (3.0 - 2.0 * t);
}

// A number between 0 and 1 for each cell of a grid. It counts in integers: a sine's last digits differ from card to card.
float random(vec2 cell)
{
    uvec2 n = uvec2(ivec2(cell)) * uvec2(1597334677u, 3812015801u);
    uint mixed = (n.x ^ n.y) * 1597334677u;
    return float((mixed ^ (mixed >> 16)) >> 8) / 16777216.0;
}

// LEAN is defined where drawing has to be cheap. Powers, angles and texture reads cost most there.
#ifdef LEAN
// Two parabolas make a sine that is off by a thousandth.
#define PARABOLAS(T) T leanSin(T x) { T t = fract(x / 6.283185) - 0.5; t *= 16.0 * abs(t) - 8.0; return t * (0.775 + 0.225 * abs(t)); }
PARABOLAS(float)
PARABOLAS(vec2)
PARABOLAS(vec3)
PARABOLAS(vec4)
#define sin(x) leanSin(x)
#define cos(x) leanSin((x) + 1.5707963)

vec3 toLinear(vec3 color) { return color * color * (0.76 + 0.24 * color); }
vec3 toScreenColor(vec3 light) { vec3 root = sqrt(max(light, 0.0)); return mix(root, sqrt(root), 0.145); }
#else
vec3 toLinear(vec3 color) { return pow(color, vec3(2.2)); }
vec3 toScreenColor(vec3 light) { return pow(light, vec3(1.0 / 2.2)); }
#endif

float cube(float x) { return x * x * x; }
