// Painted patterns and figures, worked out from the place on the body: no picture could be too coarse.
struct Paint
{
    vec3 color;
    float gloss;
};

// An edge one pixel wide: 1 inside, where the distance is positive.
float inside(float distance) { return clamp(distance / max(fwidth(distance), 1e-5) + 0.5, 0.0, 1.0); }

// The place on the side of a box that this pixel belongs to, from its middle, and half the size of the side.
void sideOfBox(out vec2 place, out vec2 reach)
{
    vec3 n = abs(localNormal);
    if (n.z >= n.x && n.z >= n.y) { place = localPoint.xy; reach = extent.xy; }
    else if (n.x >= n.y) { place = localPoint.zy; reach = extent.zy; }
    else { place = localPoint.xz; reach = extent.xz; }
}

void applyPattern(inout Paint paint, int kind)
{
    vec2 place, reach;
    sideOfBox(place, reach);
    float repeats = max(counts.x, 1.0);

    if (kind == 1)      // a tin can: paper label between bare rims
    {
        float label = min(surface.y - 0.14, 0.86 - surface.y);
        paint.color = mix(vec3(0.62, 0.67, 0.78), paint.color, inside(label));
        paint.color = mix(paint.color, second, inside(0.2 - abs(surface.y - 0.5)));
        paint.gloss = mix(0.9, paint.gloss, inside(label));
    }
    else if (kind == 2) // stripes round the axis
    {
        float wave = abs(fract(surface.x * repeats) - 0.5) - 0.25;
        paint.color = mix(paint.color, second, inside(wave));
    }
    else if (kind == 3) // bands, one above the other
    {
        paint.color = mix(paint.color, second, inside(abs(fract(surface.y * repeats + 0.25) - 0.5) - 0.25));
    }
    else if (kind == 4 || kind == 11) // planks, posts
    {
        bool isWide = kind == 4 && reach.x > reach.y * 0.99;
        vec2 grain = isWide ? place : place.yx;
        float plank = grain.y * repeats, number = floor(plank);
        float wave = sin(grain.x * 6.0 + number * 2.4 + sin(grain.y * 34.0 + number * 5.0) * 1.3 + sin(grain.x * 2.1) * 2.0);
        paint.color *= 0.96 + 0.07 * random(vec2(number, 3.0)) - 0.045 * wave;
        paint.color *= 1.0 - 0.4 * inside(0.04 - abs(fract(plank + 0.5) - 0.5)) * step(1.5, counts.x) * step(float(kind), 4.5);
    }
    else if (kind == 5) // a crate: boards round each side and one across
    {
        vec2 toEdge = reach - abs(place);
        float width = 0.26 * min(reach.x, reach.y);
        float frame = width - min(toEdge.x, toEdge.y);
        float across = width * 0.45 - abs(place.x * reach.y - place.y * reach.x) / length(reach);
        float boards = max(inside(frame), inside(across));
        paint.color = mix(paint.color * 0.8, second, boards);
        float seam = min(abs(frame), max(abs(across), frame));
        paint.color *= 1.0 - 0.3 * inside(0.012 - seam);
    }
    else if (kind == 6) // a parcel closed with tape
    {
        float tape = 0.17 * reach.x - abs(place.x);
        float reaches = abs(localNormal.y) > 0.7 ? 1.0 : place.y - reach.y * 0.45;
        paint.color = mix(paint.color, second, inside(min(tape, reaches)));
    }
    else if (kind == 7) // dots
    {
        vec2 cell = fract(surface * vec2(repeats, repeats * 0.5) + 0.5) - 0.5;
        paint.color = mix(paint.color, second, inside(0.26 - length(cell)));
    }
    else if (kind == 8) // stone: a few dents, each with a bright lower lip
    {
        vec2 cell = place * 1.7 / max(min(reach.x, reach.y), 0.2) + 0.35, at = fract(cell) - 0.5;
        float size = random(floor(cell)) * 0.3 - 0.07;
        vec2 middle = vec2(random(floor(cell) + 3.0), random(floor(cell) + 7.0)) * 0.4 - 0.2;
        float lip = size - length((at - middle + vec2(0.0, 0.03)) * vec2(1.0, 1.5));
        float dent = size - length((at - middle) * vec2(1.0, 1.5));
        paint.color = mix(paint.color, paint.color * 1.25, inside(lip));
        paint.color = mix(paint.color, second, inside(dent) * 0.55);
    }
    else if (kind == 9) // ice: bright streaks
    {
        float streak = abs(fract((place.x + place.y * 0.8) / (reach.x + reach.y) * 1.2 + 0.3) - 0.5);
        paint.color = mix(paint.color, second, (inside(0.09 - streak) * 0.8 + inside(0.025 - abs(streak - 0.15)) * 0.6) * 0.55);
    }
    else if (kind == 10) // one band round the middle, as on the ball
    {
        paint.color = mix(paint.color, second, inside(0.055 - abs(surface.y - 0.5)));
    }
    else if (kind == 12) // thin hoops, as on a barrel
    {
        paint.color = mix(paint.color, second, inside(0.075 - abs(fract(surface.y * repeats) - 0.5)));
    }
}

float star(vec2 p)
{
    float a = mod(atan(p.x, p.y) + 6.2832 / 10.0, 6.2832 / 5.0) - 6.2832 / 10.0;
    vec2 q = length(p) * vec2(cos(a), abs(sin(a)));
    vec2 tip = vec2(1.0, 0.0), dent = 0.5 * vec2(0.809, 0.5878), side = dent - tip;
    return (side.x * (q.y - tip.y) - side.y * (q.x - tip.x)) / length(side);
}

float heart(vec2 p)
{
    p = vec2(abs(p.x), p.y + 0.62) * 0.75;
    if (p.x + p.y > 1.0) return (0.3536 - length(p - vec2(0.25, 0.75))) / 0.75;
    vec2 a = p - vec2(0.0, 1.0), b = p - 0.5 * max(p.x + p.y, 0.0);
    return -sqrt(min(dot(a, a), dot(b, b))) * sign(p.x - p.y) / 0.75;
}

float bar(vec2 p, vec2 reach) { vec2 d = reach - abs(p); return min(d.x, d.y); }

// Figures as distances to their edge, in a square from -1 to 1.
float figure(vec2 p, int kind)
{
    if (kind == 1) return star(p);
    if (kind == 2) return heart(p);
    if (kind == 3) return 0.8 - length(p);
    if (kind == 4) // arrows up
    {
        vec2 q = vec2(abs(p.x) - 0.42, p.y);
        return max(bar(q + vec2(0.0, 0.2), vec2(0.1, 0.5)), min(bar(q - vec2(0.0, 0.25), vec2(0.34, 0.35)), 0.6 - q.y - abs(q.x) * 1.2));
    }

    if (kind == 5) // TNT
    {
        vec2 t = vec2(abs(p.x) - 0.68, p.y);
        float letters = max(bar(t - vec2(0.0, 0.26), vec2(0.27, 0.09)), bar(t, vec2(0.09, 0.35)));
        float n = max(bar(vec2(abs(p.x) - 0.2, p.y), vec2(0.08, 0.35)), min(0.1 - abs(p.x * 0.86 + p.y * 0.5), 0.35 - abs(p.y)));
        return max(letters, n);
    }

    if (kind == 6) // a smiling face
    {
        vec2 cheek = vec2(abs(p.x) - 0.38, p.y - 0.3);
        float eyes = 0.16 - length(cheek * vec2(1.0, 0.7));
        float mouth = min(0.62 - length(p), length(p - vec2(0.0, 0.18)) - 0.56);
        return max(eyes, min(mouth, -p.y));
    }

    return -1.0;
}

void applyFigure(inout Paint paint, int kind)
{
    if (kind == 0 || abs(localNormal.y) > 0.7) return;
    vec2 place, reach;
    float times = pattern.w;
    if (times > 0.5) // round bodies, one figure in front
    {
        float round = atan(localPoint.x, -localPoint.z) / 6.2832 + 0.5;
        float turn = fract(round * times + 0.5 - fract(0.5 * times)) - 0.5;
        place = vec2(turn * 6.2832 / times * extent.x, localPoint.y);
        reach = extent.xy;
    }
    else
    {
        sideOfBox(place, reach);
    }

    place /= max(counts.y, 0.01) * min(reach.x, reach.y);
    if (max(abs(place.x), abs(place.y)) > 1.3) return;
    float edge = figure(place, kind);
    if (kind == 5) paint.color *= 1.0 - 0.72 * inside(edge + 0.09); // letters have a dark outline
    paint.color = mix(paint.color, third, inside(edge));
}
