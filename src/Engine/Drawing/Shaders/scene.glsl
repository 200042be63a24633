// What belongs to a camera's whole picture; filled by SceneBlock.cs. Colours of light are linear.
layout(std140) uniform Scene
{
    mat4 viewProjection;
    mat4 shadowMatrix;
    vec4 eye;          // the camera's place; w: the time in seconds
    vec4 sun;          // towards the sun; w: size of a texel of the shadow map, 0 without shadows
    vec4 sunColor;     // w: how dark shadows are
    vec4 skyLight;     // from above; w: paintings of the sky a radian, sideways
    vec4 groundLight;  // from below; w: the same upwards
    vec4 haze;         // w: where it begins
    vec4 view;         // x: how fast the haze thickens; y: number of lamps; zw: size of the viewport in pixels
    vec4 lampPlaces[8];  // w: how far they reach
    vec4 lampColors[8];
};

// The usual function with the ends in any order.
float soft(float from, float to, float x)
{
    float t = clamp((x - from) / (to - from), 0.0, 1.0);
    return t * t * (3.0 - 2.0 * t);
}

vec3 toLinear(vec3 color) { return pow(color, vec3(2.2)); }
