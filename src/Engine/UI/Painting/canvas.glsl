// Everything on a canvas: pictures, and lettering from distance fields, cut by any number of nested masks.
// PLAIN leaves only the pictures, for what fills much of the screen; SHAPES adds masks in the shape of a picture.
// Materials build on it: they define FINISH, include this file, and then change each pixel in
// "vec4 finish(vec4 picture)", which knows the pixel's "place" in the world and its "uv".
#define MAX_MASKS 128

#pragma vertex
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 coordinates;
layout(location = 2) in vec4 vertexColor;
layout(location = 3) in vec4 vertexAmounts;
layout(location = 4) in vec4 vertexKind; // kind, texture, smooth edges, mask
uniform mat4 projection;
out vec3 place;
out vec2 uv;
out vec2 side;
out vec4 color;
flat out vec4 amounts;
flat out vec4 kind;

void main()
{
    int corner = gl_VertexID & 3;
    side = vec2(corner >> 1, corner == 1 || corner == 2 ? 1 : 0);
    place = position;
    uv = coordinates;
    color = vertexColor;
    amounts = vertexAmounts;
    kind = vertexKind;
    gl_Position = projection * vec4(position, 1.0);
}

#pragma fragment
struct Mask
{
    vec4 toX;          // from the world to the mask's own space, whose origin is its centre
    vec4 toY;
    vec4 shape;        // half the size, radius of the corners, softness of the edge
    vec4 links;        // the mask around it, the texture of its shape or -1, 1 if it shows the outside, the opacity that counts
    vec4 coordinates;  // the shape's part of the texture
    vec4 border;       // left, bottom, right, top of the shape that keep their size
    vec4 textureBorder;
};

layout(std140) uniform Masks { Mask masks[MAX_MASKS]; };
uniform sampler2D texture0, texture1, texture2, texture3, glyphs, maskTexture0, maskTexture1;
in vec3 place;
in vec2 uv;
in vec2 side;
in vec4 color;
flat in vec4 amounts;
flat in vec4 kind;
out vec4 result;

// A glyph's field reaches so many of its texels to both sides of the outline.
const float REACH = 9.0;

vec4 look(vec2 at)
{
#ifdef PLAIN
    return texture(texture0, at);
#else
    int slot = int(kind.y + 0.5);
    if (slot == 0) return texture(texture0, at);
    if (slot == 1) return texture(texture1, at);
    if (slot == 2) return texture(texture2, at);
    return texture(texture3, at);
#endif
}

vec4 premultiplied(vec4 c)
{
    return vec4(c.rgb * c.a, c.a);
}

// How much of a pixel lies inside, from the distance to the edge in pixels.
float cover(float distance)
{
    return clamp(distance + 0.5, 0.0, 1.0);
}

// Fades the sides of a quad over one pixel; upright ones end between pixels and stay as they are.
float smoothEdges()
{
    int edges = int(kind.z + 0.5);
    if (edges == 0) return 1.0;
    vec2 dx = dFdx(side), dy = dFdy(side);
    vec2 slope = sqrt(dx * dx + dy * dy);
    bvec2 upright = lessThan(min(abs(dx), abs(dy)), slope * 0.001);
    vec2 shift = vec2(upright.x ? 0.5 : 0.0, upright.y ? 0.5 : 0.0);
    vec2 low = clamp(side / slope + shift, 0.0, 1.0), high = clamp((1.0 - side) / slope + shift, 0.0, 1.0);
    float inside = 1.0;
    if ((edges & 1) != 0) inside *= low.x;
    if ((edges & 2) != 0) inside *= high.y;
    if ((edges & 4) != 0) inside *= high.x;
    if ((edges & 8) != 0) inside *= low.y;
    return inside;
}

// Its amount says how much of its opacity a picture gives up, to add light instead of covering.
vec4 picture()
{
    vec4 seen = look(uv) * premultiplied(color) * smoothEdges();
    return vec4(seen.rgb, seen.a * (1.0 - amounts.x));
}

vec4 letter()
{
    // Distances in the field are counted in texels; this is how many of them one pixel spans.
    vec2 extent = vec2(textureSize(glyphs, 0));
    vec2 texel = uv * extent;
    vec2 dx = dFdx(texel), dy = dFdy(texel);
    float span = max(sqrt(abs(dx.x * dy.y - dx.y * dy.x)), 0.001);
    float inside = (texture(glyphs, uv).r - 0.5) * 2.0 * REACH;
    float letter = cover(inside / span);
    if (kind.x < 1.5) return premultiplied(color) * letter;

    float outline = cover((inside + amounts.x * REACH) / span);
    vec2 drop = vec2(0.0, -amounts.y) * REACH / extent;
    float under = (texture(glyphs, uv - drop).r - 0.5) * 2.0 * REACH + amounts.x * REACH;
    float shade = amounts.y > 0.0 ? cover(under / span) : 0.0;
    vec4 rim = premultiplied(color) * (outline + shade * (1.0 - outline));

    // The letter is drawn over this. While both fade, nothing of the rim may shine through it, or white would turn grey.
    return rim * (1.0 - letter) / max(1.0 - letter * color.a, 0.001);
}

// The place in a shape's picture, whose border keeps its size while the middle stretches.
vec2 stretch(vec2 at, vec2 size, vec2 low, vec2 high, vec2 textureLow, vec2 textureHigh)
{
    vec2 first = min(at / max(low, vec2(0.001)), vec2(1.0)) * textureLow;
    vec2 middle = clamp((at - low) / max(size - low - high, vec2(0.001)), vec2(0.0), vec2(1.0)) * (1.0 - textureLow - textureHigh);
    vec2 last = clamp((at - size + high) / max(high, vec2(0.001)), vec2(0.0), vec2(1.0)) * textureHigh;
    return first + middle + last;
}

float maskAt(Mask m, vec3 dx, vec3 dy)
{
    vec2 at = vec2(dot(m.toX, vec4(place, 1.0)), dot(m.toY, vec4(place, 1.0)));
    vec2 q = abs(at) - m.shape.xy + m.shape.z;
    float inside = m.shape.z - min(max(q.x, q.y), 0.0) - length(max(q, 0.0));
    float span = max(length(vec2(dot(m.toX.xyz, dx), dot(m.toX.xyz, dy))), 0.0001);
    float edge = m.shape.w > 0.0 ? smoothstep(0.0, m.shape.w, inside) : cover(inside / span);
#ifdef SHAPES
    if (m.links.y < -0.5) return edge;
    if (inside < 0.0) return 0.0;
    vec2 share = stretch(at + m.shape.xy, m.shape.xy * 2.0, m.border.xy, m.border.zw, m.textureBorder.xy, m.textureBorder.zw);
    vec2 shapeAt = mix(m.coordinates.xy, m.coordinates.zw, share);
    vec2 shrink = (m.coordinates.zw - m.coordinates.xy) / (m.shape.xy * 2.0);
    vec2 right = vec2(dot(m.toX.xyz, dx), dot(m.toY.xyz, dx)) * shrink, up = vec2(dot(m.toX.xyz, dy), dot(m.toY.xyz, dy)) * shrink;
    float opacity = m.links.y < 0.5 ? textureGrad(maskTexture0, shapeAt, right, up).a : textureGrad(maskTexture1, shapeAt, right, up).a;
    return m.links.w < 1.0 ? min(opacity / m.links.w, 1.0) : opacity;
#else
    return edge;
#endif
}

float unmasked()
{
    vec3 dx = dFdx(place), dy = dFdy(place);
    float visible = 1.0;
    int next = int(kind.w + 0.5);
    while (next > 0)
    {
        Mask m = masks[next - 1];
        float inside = maskAt(m, dx, dy);
        visible *= m.links.z > 0.5 ? 1.0 - inside : inside;
        next = int(m.links.x + 0.5);
    }

    return visible;
}

#ifdef FINISH
vec4 finish(vec4 picture);
#endif

void main()
{
#ifdef PLAIN
    result = look(uv) * premultiplied(color);
#else
    result = kind.x < 0.5 ? picture() : letter();
#ifdef FINISH
    result = finish(result);
#endif
    result *= unmasked();
#endif
}
