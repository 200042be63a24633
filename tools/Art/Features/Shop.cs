using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>The stall, its goods, and the pictures of the popups around a purchase.</summary>
sealed partial class Shop : FeatureArt
{
    static readonly Tone s_wood = Seaside.Wood;

    protected override IEnumerable<Picture> Sprites()
    {
        Emoji.Load("rocket", "gem-stone", "crown", "crab", "spiral-shell", "wrapped-gift", "tropical-drink", "sunglasses");
        return
        [
            Goods("coins1", Handful), Goods("coins2", Stacks), Goods("coins3", Sack),
            Goods("coins4", Barrel), Goods("coins5", Strongbox), Goods("coins6", Boat),
            Goods("pail", Pail), Goods("beach-bag", BeachBag), Goods("sea-chest", SeaChest),
            Goods("surprise", Surprise), Goods("empty-pail", EmptyPail),
            new("cove", 780, 500, Cove), new("hammock", 480, 250, Hammock),
            new("delivery", 804, 440, Delivery), new("low-tide", 804, 440, LowTide),
        ];
    }

    protected override IEnumerable<Picture> Backdrops() => [new("awning", 3600, 130, Awning)];

    /// <summary>All goods share one frame, 110 by 100 around the origin, so that they keep their sizes among each other.</summary>
    static Picture Goods(string name, Action<SKCanvas> draw) => Picture.Centred(name, 418, 380, draw, scale: 3.8f);

    static void Awning(SKCanvas canvas, SKRect body)
    {
        const float Width = 120;
        for (float x = 0; x < body.Width; x += Width)
            canvas.Round(Shapes.Box(x, -60, Width, 172), 56, Brush.Soft(Palette.Ink.WithAlpha(80), 7));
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
        props();
    });

    static void Hammock(SKCanvas canvas, SKRect body)
    {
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
            for (int x = 85; x < 420; x += 70) canvas.DrawRect(x, 90, 32, 160, Brush.Fill(Palette.Sheet));
        });
    }
}
