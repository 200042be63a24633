// Flat particles in the light of the sun. The first of their streams is their roundness: 0 is lit as a card, 1 as a ball.
#include "scene"

#pragma vertex
#include "quad-place"
out vec3 facing;
out vec3 place;

void main()
{
    placeQuad();
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    place = center + right * corner.x + up * corner.y;
    vec3 front = normalize(cross(right, up));
    if (dot(front, eye.xyz - center) < 0.0) front = -front;
    facing = front + (normalize(right) * corner.x + normalize(up) * corner.y) * 2.0 * custom1.x;
}

#pragma fragment
#include "light"
in vec4 color;
in vec2 uv;
in vec3 facing;
in vec3 place;
out vec4 result;
uniform sampler2D _MainTex;

void main() { result = litCard(texture(_MainTex, uv) * color, normalize(facing), place, 1.0); }
