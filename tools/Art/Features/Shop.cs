/*
 * Draws the shop's pictures: a wide striped awning, four larger scenes, six coin packs and five
 * other goods. Sprites and Backdrops pair names and sizes with drawing methods, and Goods puts the
 * small ones into a common frame. Methods paint back to front, so the order of calls decides what
 * covers what, and contents come before the container that hides their lower part. Chest and Shore
 * take their varying part as an action, run between their own steps or after them. Mound and Stack
 * build the heaps of coins and keep no state between calls.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>The stall, its goods, and the pictures of the popups around a purchase.</summary>
sealed class Shop : FeatureArt
{
    static readonly Tone s_wood = Seaside.Wood;
    /// <summary>
    /// Narrows from 58 wide at the mouth, y -6, to 44 at the bottom. The closing line across the
    /// mouth is straight, so PailFront lays a curved rim over it.
    /// </summary>
    const string PailBody = "M-29 -6 L-22 38 Q0 45 22 38 L29 -6Z";

    /// <summary>
    /// The wide scenes use fixed coordinates made for the sizes given here, such as Cove's 390 for
    /// the middle of 780. A new size here needs new coordinates there.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        Goods("coins1", Handful), Goods("coins2", Stacks), Goods("coins3", Sack),
        Goods("coins4", Barrel), Goods("coins5", Strongbox), Goods("coins6", Boat),
        Goods("pail", Pail), Goods("beach-bag", BeachBag), Goods("sea-chest", SeaChest),
        Goods("surprise", Surprise), Goods("empty-pail", EmptyPail),
        new("cove", 780, 500, Cove), new("hammock", 480, 250, Hammock),
        new("delivery", 804, 440, Delivery), new("low-tide", 804, 440, LowTide),
    ];

    protected override IEnumerable<Picture> Backdrops() => [new("awning", 3600, 130, Awning)];

    /// <summary>All goods share one frame, 110 by 100 around the origin, so that they keep their sizes among each other.</summary>
    static Picture Goods(string name, Action<SKCanvas> draw) => Picture.Centred(name, 418, 380, draw, scale: 3.8f);

    static void Awning(SKCanvas canvas, SKRect body)
    {
        // The strips start at y -60 with a corner radius of 56, so their round upper corners end
        // at -4, above the picture, and just the lower ones show as scallops.
        const float Width = 120;
        // All shadows come before the first flap; drawn flap by flap, a shadow would darken the
        // neighbour painted before it. They reach 12 lower than the flaps, to y 112 against 100.
        for (float x = 0; x < body.Width; x += Width)
            canvas.Round(Shapes.Box(x, -60, Width, 172), 56, Brush.Soft(Palette.Ink.WithAlpha(80), 7));
        // At a width of 3600 this gives 30 flaps, 0 to 29. The even count puts coral at the left
        // end and white at the right, so the stripes would still alternate if the picture were
        // repeated side by side.
        for (int i = 0; i * Width < body.Width; i++)
        {
            var flap = Shapes.Box(i * Width, -60, Width, 160);
            var paint = i % 2 == 0
                ? Brush.Fall(0, 100, Palette.Coral.Deep, Palette.Coral.Base, Palette.Coral.Light)
                : Brush.Fall(0, 100, Palette.SheetLine, Palette.Sheet, Palette.White);
            canvas.Round(flap, 56, paint);
            canvas.Round(flap, 56, Brush.Line(Palette.Coral.Dark, 4));
        }
    }

    static void Cove(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        // Sky and sea share y 270 as the horizon, so the two numbers must move together. The sand
        // starts at 365 and has to come after the sea.
        Seaside.Sky(canvas, body, 270, Seaside.Noon);
        Seaside.Sun(canvas, 560, 205, 44);
        Seaside.Cloud(canvas, 250, 190, .7f);
        Seaside.Sea(canvas, body, 270);
        Seaside.Sand(canvas, body, 365);
        Seaside.Shadow(canvas, 390, 468, 360);
        canvas.At(150, 480, () => BeachProps.Palm(canvas, -90), scale: .56f);
        canvas.At(630, 480, () => BeachProps.Palm(canvas, 90), scale: .56f);
        canvas.Part(70, 440, 84, c => Emoji.Draw(c, "tropical-drink"));
        canvas.Part(710, 455, 64, c => Emoji.Draw(c, "crab"));
    });

    static void Delivery(SKCanvas canvas, SKRect body) => Shore(canvas, body, Seaside.Noon, () =>
    {
        canvas.At(760, 400, () => BeachProps.Palm(canvas, -70), scale: .4f);
        Seaside.Shadow(canvas, 130, 404, 150);
        // The ball, 170 across around x 130, ends at 215 and so leaves the middle around 402 free.
        canvas.Part(130, 330, 170, Balls.Face, turn: 10);
        canvas.Part(108, 222, 104, c => Emoji.Draw(c, "party-popper"), turn: -10);
    });

    static void LowTide(SKCanvas canvas, SKRect body) => Shore(canvas, body, Seaside.Dawn, () =>
    {
        canvas.At(40, 400, () => BeachProps.Palm(canvas, 80), scale: .4f);
        canvas.Part(690, 226, 96, c => Emoji.Draw(c, "sailboat"));
        canvas.Part(700, 390, 60, c => Emoji.Draw(c, "spiral-shell"), turn: 20);
        canvas.At(170, 396, () => BeachProps.Starfish(canvas, Palette.Pink), turn: 14, scale: .6f);
    });

    /// <summary>A beach with room in the middle for what a purchase has brought.</summary>
    static void Shore(SKCanvas canvas, SKRect body, SKColor[] sky, Action props) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 230, sky);
        Seaside.Cloud(canvas, 190, 70, .8f);
        Seaside.Cloud(canvas, 630, 60, .6f);
        Seaside.Sea(canvas, body, 230);
        Seaside.Sand(canvas, body, 310);
        Seaside.Shadow(canvas, body.MidX, 390, 340);
        // The props run last so that they lie over the sand and the shadow; run earlier, they
        // would be painted over.
        props();
    });

    static void Hammock(SKCanvas canvas, SKRect body)
    {
        // The two cloths share their ends at (50, 100) and (430, 100) but sag differently: in the
        // middle the back's upper edge is at y 145 and the front's at 175. The mascot is painted
        // between them and so seems to lie in the opening.
        using var back = Svg("M50 100 Q240 190 430 100 Q240 320 50 100Z");
        using var front = Svg("M50 100 Q240 250 430 100 Q240 360 50 100Z");
        canvas.DrawLine(0, 60, 54, 104, Brush.Line(s_wood.Dark, 8));
        canvas.DrawLine(body.Right, 60, 426, 104, Brush.Line(s_wood.Dark, 8));
        Outlined(canvas, back, Brush.Fill(Palette.Mint.Deep), Palette.Mint.Dark, 8);
        canvas.Part(240, 110, 160, Balls.Face, turn: -12);
        canvas.Part(238, 98, 118, c => Emoji.Draw(c, "sunglasses"), turn: -12);
        Outlined(canvas, front, Brush.Fall(100, 230, Palette.Mint.Light, Palette.Mint.Base), Palette.Mint.Dark, 8);
        Inside(canvas, front, () =>
        {
            // Gives five stripes, at x 85, 155, 225, 295 and 365. The rectangles are taller than
            // the cloth, and Inside keeps them within its curved outline.
            for (int x = 85; x < 420; x += 70) canvas.DrawRect(x, 90, 32, 160, Brush.Fill(Palette.Sheet));
        });
    }

    // The coin packs, from a handful to a boatload.

    static void Handful(SKCanvas canvas)
    {
        Ground(canvas, 66, 36);
        Stack(canvas, 10, 30, 4);
        canvas.Part(-14, 20, 34, Coins.Coin, -12);
        Sparkle(canvas, 22, -4, 6);
    }

    static void Stacks(SKCanvas canvas)
    {
        Ground(canvas, 90, 39);
        // The tall stack comes first and stands 8 higher than the side stacks, at y 24 against 32,
        // so those look nearer.
        Stack(canvas, 0, 24, 9);
        Stack(canvas, -25, 32, 5);
        Stack(canvas, 25, 32, 6);
        canvas.Part(-1, 25, 33, Coins.Coin, 10);
        Sparkle(canvas, 22, -22, 7);
        Sparkle(canvas, -32, -3, 5);
    }

    static void Sack(SKCanvas canvas)
    {
        Ground(canvas, 96);
        // The lowest coins are centred at y -17, on the collar's upper edge, so the collar painted
        // later hides their lower half. It also covers the top of the sack at y -8.
        Mound(canvas, 0, -17, 3, 17);
        Outlined(canvas, "M-18 -8 C-44 12 -38 41 -16 41 L16 41 C38 41 44 12 18 -8Z", Palette.Mint);
        Outlined(canvas, "M-17 -5 L-27 -19 Q-18 -15 -10 -17 Q0 -12 10 -17 Q18 -15 27 -19 L17 -5Z", Palette.Mint);
        Stroke(canvas, "M-18 -5 Q0 0 18 -5 M13 -3 Q22 2 21 10", Palette.Sun.Light, 3, Palette.Sun.Dark);
        Stroke(canvas, "M-22 6 Q-29 14 -29 23", Palette.White.WithAlpha(150), 2.6f);
        canvas.Part(0, 20, 27, Coins.Coin);
        Stack(canvas, 36, 38, 3, 13);
        canvas.Part(-36, 33, 22, Coins.Coin, -14);
        Sparkle(canvas, 24, -32, 7);
    }

    static void Barrel(SKCanvas canvas)
    {
        Ground(canvas, 104);
        Mound(canvas, 0, -18, 4, 18);
        Outlined(canvas, "M-27 -14 Q-38 14 -27 40 Q0 46 27 40 Q38 14 27 -14 Q0 -9 -27 -14Z", s_wood);
        // The stave lines bend outwards like the sides, and the hoops come after them to cross
        // over.
        Stroke(canvas, "M-15 -11 Q-21 14 -15 42 M0 -10 V43 M15 -11 Q21 14 15 42", s_wood.Deep, 1.3f);
        Stroke(canvas, "M-30 -4 Q0 3 30 -4 M-30 30 Q0 37 30 30", Palette.Blue.Light, 4.4f, Palette.Blue.Dark);
        canvas.Part(0, 16, 21, Coins.Coin);
        Stack(canvas, -39, 39, 6, 13);
        Stack(canvas, 40, 38, 4, 13);
        canvas.Part(27, 36, 21, Coins.Coin, 12);
        Sparkle(canvas, -27, -36, 7);
        Sparkle(canvas, 38, -14, 5);
    }

    static void Strongbox(SKCanvas canvas)
    {
        // The lowest row sits at y 2 and reaches down to 11 at most, behind the rim that Chest
        // paints from 5 to 13.
        Chest(canvas, Palette.Coral, () => Mound(canvas, 0, 2, 6, 18));
        Stack(canvas, -42, 41, 4, 12);
        canvas.Part(41, 35, 21, Coins.Coin, 14);
        canvas.Part(27, 39, 17, Coins.Coin, -8);
        Sparkle(canvas, 43, -26, 8);
        Sparkle(canvas, -44, -12, 6);
    }

    static void Boat(SKCanvas canvas)
    {
        // The mast ends at y 10, where the coins painted after it hide its foot. The hull in turn
        // covers the lower edge of the heap.
        Stroke(canvas, "M24 10 V-46", s_wood.Base, 2.6f, s_wood.Dark);
        Outlined(canvas, "M27 -44 Q52 -28 51 -3 L27 -6Z", Palette.Coral);
        Stroke(canvas, "M28 -28 L42 -27 M28 -15 L48 -13", Palette.Sheet, 4);
        Mound(canvas, -6, 10, 7, 18);
        canvas.Part(-8, -35, 28, c => Emoji.Draw(c, "crown"), -10);
        canvas.Part(22, 3, 19, c => Emoji.Draw(c, "gem-stone"), 16);
        Outlined(canvas, "M-52 8 Q0 20 52 8 Q47 38 28 41 L-28 41 Q-47 38 -52 8Z", s_wood);
        Stroke(canvas, "M-46 24 Q0 33 46 24", s_wood.Deep, 1.3f);
        Stroke(canvas, "M-51 9 Q0 21 51 9", Palette.Coral.Base, 4.5f, Palette.Coral.Dark);
        canvas.DrawCircle(0, 25, 6.5f, Brush.Line(s_wood.Dark, 6.6f));
        canvas.DrawCircle(0, 25, 6.5f, Brush.Line(Palette.White, 4.4f));
        // Four bands of 20 degrees start at 35, 125, 215 and 305, so their middles lie on the
        // diagonals. The 13 by 13 box gives them the ring's radius of 6.5.
        for (int i = 0; i < 4; i++)
            canvas.DrawArc(Shapes.Around(0, 25, 13, 13), i * 90 + 35, 20, false, Brush.Line(Palette.Coral.Base, 4.2f));
        // The water goes after the hull to cover its bottom, which ends at y 41.
        Outlined(canvas, "M-52 42 Q-44 32 -35 39 T-17 39 T0 39 T17 39 T35 39 Q45 32 52 42 Q0 53 -52 42Z", Palette.Blue);
        Sparkle(canvas, -38, -20, 8);
        Sparkle(canvas, 12, -24, 5);
    }

    /// <summary>An open chest; its contents are drawn between lid and front.</summary>
    static void Chest(SKCanvas canvas, Tone tone, Action contents)
    {
        Ground(canvas, 106);
        Outlined(canvas, "M-37 2 L-40 -28 Q-39 -42 -24 -42 L24 -42 Q39 -42 40 -28 L37 2Z", tone);
        canvas.Round(Shapes.Box(-33, -35, 66, 38), 8, Brush.Fall(-35, 0, tone.Dark, tone.Deep));
        // The glow goes over the dark inside but behind the contents, so it shines out around
        // them.
        canvas.DrawCircle(0, -10, 24, Brush.Soft(Palette.Sun.Light.WithAlpha(220), 7));
        contents();
        Board(canvas, -37, 7, 74, 34, tone, 5);
        Stroke(canvas, "M-36 22 H36 M-36 31 H36", tone.Deep, 1.1f);
        Board(canvas, -30, 7, 9, 34, Palette.Sun, 1);
        Board(canvas, 21, 7, 9, 34, Palette.Sun, 1);
        // The rim comes after the front and the two straps to cover their upper ends: it spans y 5
        // to 13, while they start at 7. The lock follows because it overlaps the rim from y 8.
        Board(canvas, -40, 5, 80, 8, Palette.Sun);
        Board(canvas, -8, 8, 16, 19, Palette.Sun, 5);
        canvas.DrawCircle(0, 15, 2.7f, Brush.Fill(Palette.Sun.Dark));
        Stroke(canvas, "M0 15 V21", Palette.Sun.Dark, 2.4f);
    }

    /// <summary>Rows of coins that get shorter towards the top; y is the lowest row.</summary>
    public static void Mound(SKCanvas canvas, float x, float y, int across, float size)
    {
        // Seeding with the row width makes the heap the same on each run and for equal values of
        // across. The random calls must keep their order and number, or the pictures change.
        var random = new Random(across);
        // Goes from the top row down, so that lower coins overlap the ones above. The top row has
        // two coins: across 4 gives rows of 2, 3 and 4, nine in all, and across 1 draws nothing.
        for (int row = across - 2; row >= 0; row--)
        {
            int count = across - row;
            for (int i = 0; i < count; i++)
            {
                // Centres the row: with count 3 the factors are -1, 0 and 1. Coins stand .66 of
                // their size apart and rows .4, so they overlap; the random lift of up to 2.5 does
                // not grow with size.
                float left = (i - (count - 1) / 2f) * size * .66f, up = row * size * .4f + random.NextSingle() * 2.5f;
                canvas.Part(x + left, y - up, size, Coins.Coin, random.Next(-35, 35));
            }
        }
    }

    /// <summary>Coins that lie on each other; y is the lowest.</summary>
    public static void Stack(SKCanvas canvas, float x, float y, int count, float radius = 16)
    {
        // depth is half the height of the oval face, and height is the thickness of a coin. At
        // radius 16 they are 6.4 and 4.96.
        float depth = radius * .4f, height = radius * .31f;
        // Builds from the bottom up, so that a coin covers the face of the one below and leaves
        // its edge in sight.
        for (int i = 0; i < count; i++)
        {
            // The sine shifts a coin sideways by at most 7% of the radius, the same way on each
            // run. With y 30 and radius 16 the lowest face is at 25.04, one thickness above y.
            float middle = x + MathF.Sin(i * 2.3f) * radius * .07f, top = y - (i + 1) * height;
            // Reaches from the top of the face to the bottom of the coin's lower oval, so the
            // lowest coin ends at y + depth, not at y.
            var edge = new SKRect(middle - radius, top - depth, middle + radius, top + height + depth);
            canvas.DrawRoundRect(edge.Grow(1), radius + 1, depth + 1, Brush.Fill(Palette.Sun.Dark));
            canvas.DrawRoundRect(edge, radius, depth,
                Brush.Slope(new(edge.Left, 0), new(edge.Right, 0),
                    [Palette.Sun.Base, Palette.Sun.Light, Palette.Sun.Base, Palette.Sun.Deep]));
            canvas.DrawOval(
                middle, top, radius, depth, Brush.Fall(top - depth, top + depth, Palette.Rgb(0xFFF6B0), Palette.Sun.Light));
            canvas.DrawOval(middle, top, radius * .68f, depth * .62f, Brush.Fill(Palette.Sun.Base));
        }
    }

    // What the bundles come in.

    static void Pail(SKCanvas canvas)
    {
        Ground(canvas, 88);
        // The coins go over the rocket and the wand, and PailFront over all three, so the goods
        // look stuck into the pail.
        canvas.Part(22, -24, 42, c => Emoji.Draw(c, "rocket"), -18);
        canvas.Part(-23, -23, 40, BoosterIcons.Wand, -66);
        Mound(canvas, 0, -9, 4, 19);
        PailFront(canvas);
        canvas.Part(-33, 33, 22, Coins.Coin, -14);
        canvas.Part(34, 31, 25, Balls.Ball);
        Sparkle(canvas, 0, -40, 6);
    }

    static void BeachBag(SKCanvas canvas)
    {
        const string Body = "M-38 -4 L-32 36 Q-31 42 -24 42 L24 42 Q31 42 32 36 L38 -4Z";
        Ground(canvas, 102);
        canvas.Part(28, -24, 46, c => Emoji.Draw(c, "rocket"), -14);
        canvas.Part(-30, -23, 44, BoosterIcons.Wand, -66);
        Mound(canvas, 0, -8, 5, 19);
        Outlined(canvas, Body, Palette.Mint);
        // The outline filled above serves again as the clip, so the stripes, drawn from x -40 to
        // 40, end at the slanted sides.
        using var body = Svg(Body);
        Inside(canvas, body, () => Stroke(canvas, "M-40 11 Q0 16 40 11 M-40 28 Q0 33 40 28", Palette.Sheet, 8));
        Board(canvas, -40, -7, 80, 8, Palette.Mint);
        Stroke(canvas, "M-19 2 C-19 34 19 34 19 2", s_wood.Light, 3.4f, s_wood.Dark);
        // The two small coins sit on the ends of the handle at (-19, 2) and (19, 2) and hide them
        // like rivets.
        canvas.Part(-19, 2, 8, Coins.Coin);
        canvas.Part(19, 2, 8, Coins.Coin);
        Stack(canvas, -40, 41, 4, 12);
        canvas.Part(39, 32, 25, Balls.Ball);
        Sparkle(canvas, 2, -44, 6);
    }

    static void SeaChest(SKCanvas canvas)
    {
        Chest(canvas, Palette.Grape, () =>
        {
            // Runs before Chest paints its front. The heap covers the feet of the rocket and the
            // wand, while crown and gem come later to lie on the coins.
            canvas.Part(30, -20, 46, c => Emoji.Draw(c, "rocket"), -12);
            canvas.Part(-32, -20, 44, BoosterIcons.Wand, -66);
            Mound(canvas, 0, 2, 6, 18);
            canvas.Part(0, -31, 30, c => Emoji.Draw(c, "crown"), 6);
            canvas.Part(-19, -3, 19, c => Emoji.Draw(c, "gem-stone"), -16);
        });
        canvas.Part(-40, 34, 24, c => Emoji.Draw(c, "spiral-shell"));
        Stack(canvas, 42, 41, 5, 12);
        canvas.Part(27, 37, 19, Coins.Coin, 10);
        Sparkle(canvas, 20, -43, 6);
    }

    static void Surprise(SKCanvas canvas)
    {
        Ground(canvas, 90);
        // Rocket and coin come first to peep out from behind the gift; the ball and the other coin
        // follow and stand in front of it.
        canvas.Part(28, -22, 42, c => Emoji.Draw(c, "rocket"), -8);
        canvas.Part(-31, -16, 26, Coins.Coin, -18);
        canvas.Part(0, 7, 76, c => Emoji.Draw(c, "wrapped-gift"), -4);
        canvas.Part(-34, 31, 26, Balls.Ball);
        canvas.Part(35, 32, 23, Coins.Coin, 12);
        Sparkle(canvas, -14, -38, 7);
    }

    static void EmptyPail(SKCanvas canvas)
    {
        Outlined(canvas, "M-53 40 Q-30 24 0 27 T53 40 Q0 52 -53 40Z", new Tone("sand", 0xFFF3C9, 0xFBDF9B, 0xEFC573, 0xC9984A));
        // Moves and tilts the opening and PailFront as one, so that they stay aligned.
        canvas.At(-12, -6, () =>
        {
            // The smaller oval leaves a dark edge 3 wide at the sides of the mouth. PailFront then
            // covers what lies below y -6, so the rest reads as the far inner wall.
            canvas.DrawOval(0, -8, 32, 10, Brush.Fill(Palette.Blue.Dark));
            canvas.DrawOval(0, -8, 29, 7.5f, Brush.Fall(-16, 0, Palette.Blue.Deep, Palette.PillOutline));
            PailFront(canvas);
        }, turn: -14);
        canvas.Part(30, 22, 42, c => Emoji.Draw(c, "crab"), 8);
        canvas.At(33, -16, () => canvas.Title("?", 0, 0, 36, Palette.Coral.Dark), turn: 14);
    }

    static void PailFront(SKCanvas canvas)
    {
        Outlined(canvas, PailBody, Palette.Blue);
        Stroke(canvas, "M-22 5 L-18 30", Palette.White.WithAlpha(160), 2.6f);
        Stroke(canvas, "M-30 -6 Q0 2 30 -6", Palette.Blue.Light, 6, Palette.Blue.Dark);
        using var star = Shapes.Star(0, 18, 11, 5.5f);
        Outlined(canvas, star, Brush.Fill(Palette.White).Rounded(2), Palette.Blue.Deep, 4.5f);
        // The handle hangs down in front: its lowest point is near y 33, below the star, which
        // ends at 29.
        Stroke(canvas, "M-30 -1 C-30 44 30 44 30 -1", Palette.Coral.Base, 2.6f, Palette.Coral.Dark);
    }
}
