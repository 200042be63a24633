using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using Art.Ui;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Outlines;

namespace Art.Features;

/// <summary>Promenade Cup: a podium under bunting, and a cup, a shell and a banner for each of the eight tiers.</summary>
sealed class BrumoLeague : FeatureArt
{
    static readonly Tone s_row = new("row", 0xFFFFFF, 0xFFFAEC, 0xF0DFBC, 0xD9BE8A);
    static readonly Tone s_ownRow = new("own", 0xE4F6FF, 0xA6DCFF, 0x4FB0F5, 0x1C6CC4);
    static readonly Tone s_leaderRow = new("leader", 0xFFFBDD, 0xFFEDA0, 0xFFCF55, 0xE0A030);
    static readonly Tone s_plinth = new("plinth", 0x5F6CC0, 0x3B448F, 0x2A3070, 0x1B2050);

    protected override string[] MenuSprites =>
        [.. Leaderboard.Leagues.SelectMany(static league =>
            new[] { $"badge-{league.Name}", $"shell-{league.Name}", $"disc-{league.Name}" })];

    protected override IEnumerable<Picture> Backdrops() =>
    [
        Seascape.Noon.Paint("promenade", new(1000, 300), 1230, Sky, Promenade),
        new("dais", 1000, 520, (canvas, _) => canvas.At(500, 520, () => Dais(canvas))),
        new("balloons", 1000, 520, (canvas, _) => canvas.At(500, 520, () => Balloons(canvas))),
    ];

    protected override IEnumerable<Picture> Sprites() =>
    [
        new("podium", 1080, 560, (canvas, _) => Podium(canvas)),
        new("bunting", 1080, 170, (canvas, _) => Bunting(canvas, -30, 1110, 10, 2)),
        new("small-podium", 300, 190, (canvas, _) => canvas.At(150, 186, () => SmallPodium(canvas), scale: .56f)),
        Row("row", s_row), Row("own-row", s_ownRow), Row("leader-row", s_leaderRow),
        Band("promotion", Green), Band("demotion", Coral),
        Arrow("up", Green, 0), Arrow("down", Coral, 180),
        Leaderboard.Medal("rank-1", Sun), Leaderboard.Medal("rank-2", Grey),
        Leaderboard.Medal("rank-3", Leaderboard.Leagues[0].Tone),
        .. Leaderboard.Leagues.SelectMany(static (league, tier) => TierSprites(league.Name, league.Tone, tier)),
    ];

    static Picture[] TierSprites(string name, Tone tone, int tier) =>
    [
        new($"cup-{name}", 400, 400, (canvas, _) => canvas.At(200, 200, () => Cup(canvas, tone, tier), scale: 1.66f)),
        new($"badge-{name}", 132, 132, (canvas, _) => canvas.At(66, 66, () => Cup(canvas, tone, tier), scale: .55f)),
        new($"shell-{name}", 128, 128, (canvas, _) => canvas.At(64, 64, () => Shell(canvas, tone), scale: 1.26f)),
        new($"flag-{name}", 184, 250, (canvas, _) => Flag(canvas, tone)),
        new($"disc-{name}", 76, 76, (canvas, body) => Slab.Draw(canvas, body, 38, tone, 5, shadow: false)),
        Ribbons.Of($"ribbon-{name}", tone),
    ];

    static Picture Row(string name, Tone tone) =>
        new(name, 240, 124, (canvas, body) => Slab.Draw(canvas, body, 32, tone, 8, 4, shadow: false))
        {
            Slice = new(44, 56, 44, 56)
        };

    static Picture Band(string name, Tone tone) => new(name, 900, 76, (canvas, _) =>
    {
        for (int x = 6; x < 900; x += 36) canvas.DrawLine(x, 38, x + 18, 38, Brush.Line(tone.Base, 9));
        canvas.Inked(Figure(130, 4, 770, 4, 748, 38, 770, 72, 130, 72, 152, 38), tone,
            () => canvas.DrawLine(160, 13, 740, 13, Brush.Line(White.WithAlpha(130), 4)));
    });

    static Picture Arrow(string name, Tone tone, float turn) => Icon.Make(name, canvas => canvas.At(0, 0, () =>
    {
        using var arrow = Figure(0, -38, 38, 6, 16, 6, 16, 36, -16, 36, -16, 6, -38, 6);
        canvas.DrawPath(arrow, Brush.Line(White, 19));
        canvas.Inked(arrow, tone, rim: 9);
    }, turn));

    static void Sky(SKCanvas canvas)
    {
        Seaside.Clouds(canvas, (-1400, 330, 1.6f), (-800, 640, 1.1f), (-330, 300, .8f), (380, 260, .7f), (1350, 600, 1.5f));
        canvas.Stamp("kite", -1000, 330, 200);
        canvas.Stamp("kite", 820, 470, 130, 20);
    }

    static void Promenade(SKCanvas canvas)
    {
        canvas.Stamp("sailboat", -800, 1070, 170);
        canvas.Stamp("sailboat", 1250, 1040, 110);
        canvas.Boardwalk(1440);
        canvas.Railing(1450);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.At(side * 700, 1640, () => TownProps.Lamp(canvas), scale: 1.15f);
            canvas.At(side * 1620, 1640, () => TownProps.Lamp(canvas), scale: 1.15f);
            canvas.Garland(new(side * 1160 - 460, 1000), new(side * 1160 + 460, 1000), 90, 64,
                tone => TownProps.Pennant(canvas, tone));
        }

        canvas.At(-1160, 1740, () => TownProps.Stall(canvas, Coral, "soft-ice-cream"), scale: 1.15f);
        canvas.At(1160, 1740, () => TownProps.Stall(canvas, Blue, "lollipop"), scale: 1.15f);
    }

    static void Bunting(SKCanvas canvas, float left, float right, float y, int swags)
    {
        float width = (right - left) / swags;
        for (int i = 0; i < swags; i++)
            canvas.Garland(new(left + i * width, y), new(left + (i + 1) * width, y), 56, 54,
                tone => TownProps.Pennant(canvas, tone));
    }

    static void Podium(SKCanvas canvas)
    {
        canvas.Inked(new SKRect(40, 486, 1040, 560), 14, Seaside.Wood);
        foreach (int x in new[] { 44, 1036 }) canvas.Rod($"M{x} 540V150", 14, Plaster);
        Bunting(canvas, 44, 1036, 138, 2);
        foreach (int x in new[] { 44, 1036 }) canvas.Puffs(Sun, (x, 146, 17));
        foreach (int x in new[] { 164, 916 }) canvas.Rod($"M{x} 500V250", 12, Seaside.Wood);
        canvas.At(540, 520, () => Steps(canvas));
    }

    /// <summary>The three steps, standing on the origin: 510 wide, and 176, 136 and 116 high.</summary>
    static void Steps(SKCanvas canvas)
    {
        foreach (var (x, height, place, tone) in new[] { (-172, 136, "2", Blue), (172, 116, "3", Mint), (0, 176, "1", Coral) })
        {
            var step = Shapes.Box(x - 82, -height, 164, height);
            Slab.Draw(canvas, step, 16, tone, 10);
            canvas.Inked(Shapes.Box(x - 90, step.Top - 4, 180, 20), 9, Plaster, rim: 7);
            canvas.Title(place, x, step.Top + 22 + (height - 70) / 2f, 20 + height * .36f, tone.Dark);
        }
    }

    /// <summary>What the cup of a finished week stands on, between two fans. Its top is 96 above the origin.</summary>
    static void Dais(SKCanvas canvas)
    {
        canvas.Stamp("penguin", -330, -112, 190, -8);
        canvas.Stamp("panda", 330, -112, 190, 8);
        Slab.Draw(canvas, Shapes.Box(-200, -84, 400, 84), 16, Coral, 10);
        canvas.Inked(Shapes.Box(-216, -100, 432, 26), 11, Plaster, rim: 7);
    }

    /// <summary>Behind the fans on the dais, whose hands hold the strings.</summary>
    static void Balloons(SKCanvas canvas)
    {
        foreach (var (side, tones) in new[] { (-1, new[] { Sun, Mint, Coral }), (1, [Pink, Sun, Grape]) })
        {
            foreach (var (tone, (x, y)) in tones.Zip([(340, -440), (432, -390), (352, -320)]))
            {
                canvas.DrawPath(Svg($"M{side * x} {y}Q{side * x} -200 {side * 410} 0"), Brush.Line(White, 4));
                canvas.At(side * x, y, () => Balloon(canvas, tone), turn: side * (x - 360) / 6f);
            }
        }
    }

    static void Balloon(SKCanvas canvas, Tone tone) =>
        canvas.Inked(Svg("M-4 62C-70 30-66-62 0-62C66-62 70 30 4 62L11 74H-11Z"), tone,
            () => canvas.DrawPath(Svg("M-34-16Q-32-38-14-45"), Brush.Line(White.WithAlpha(220), 8)), rim: 7);

    static void SmallPodium(SKCanvas canvas)
    {
        foreach (var (x, y, face) in new[] { (-172, -196, "penguin"), (172, -176, "panda"), (0, -250, "fox") })
            canvas.Stamp(face, x, y, x == 0 ? 170 : 140);
        Steps(canvas);
    }

    /// <summary>Hangs from its crossbar; the cup stands out against its dark field.</summary>
    static void Flag(SKCanvas canvas, Tone tone)
    {
        canvas.Inked(Figure(8, 10, 176, 10, 176, 204, 92, 246, 8, 204), tone, () =>
        {
            using var field = Figure(24, 0, 160, 0, 160, 194, 92, 228, 24, 194);
            canvas.DrawPath(field, Brush.Radial(92, 110, 130, [PillFoot, PillTop, PillOutline]));
            canvas.DrawPath(field, Brush.Line(White.WithAlpha(220), 4));
        });
        canvas.Rod("M2 10H182", 11, Sun);
    }

    // The cups, which gain an ornament with each tier, and the shell on them.

    /// <summary>240 across, around the origin.</summary>
    static void Cup(SKCanvas canvas, Tone tone, int tier)
    {
        var trim = tier >= 3 ? Sun : tone;
        BothSides(canvas, () =>
        {
            if (tier >= 5) Wing(canvas, tier == 7 ? Sun : Plaster);
            else if (tier >= 2) Laurel(canvas, tier == 2 ? Green : Sun, tier + 2);
            if (tier < 5) canvas.Rod(tier == 0 ? "M52-52C92-62 90-8 40 4" : "M54-54C70-84 104-66 92-36C84-12 60-2 36 10", 10, trim);
        });
        if (tier == 6) Flame(canvas);
        if (tier == 7) Crown(canvas);
        if (tier is 4 or 5) canvas.Inked(Shapes.Star(0, -88, 27, 13), Sun, rim: 6);

        canvas.Inked(Svg("M-11 24H11Q8 56 30 72H-30Q-8 56-11 24Z"), tone, rim: 7);
        canvas.Inked(Shapes.Around(0, 42, 38, 12), 6, trim, rim: 6);
        canvas.Inked(Shapes.Around(0, 94, 100, 36), 8, s_plinth, rim: 7);
        canvas.Inked(Shapes.Around(0, 75, 82, 12), 6, trim, rim: 6);
        canvas.Round(Shapes.Around(0, 97, 58, 16), 5, Brush.Fall(89, 105, trim.Light, trim.Base));

        canvas.Inked(Svg("M-60-62H60C62 0 36 34 0 34C-36 34-62 0-60-62Z"), tone, () =>
        {
            canvas.DrawPath(Svg("M40-62C44-10 26 22-10 36H70V-62Z"), Brush.Fill(tone.Deep.WithAlpha(110)));
            canvas.DrawRect(new SKRect(-70, -62, 70, -49), Brush.Fill(tone.Deep.WithAlpha(120)));
            canvas.DrawPath(Svg("M-46-40Q-45-14-34 2"), Brush.Line(White.WithAlpha(210), 7));
        }, rim: 7);
        canvas.Inked(Shapes.Around(0, -64, 136, 17), 8, trim,
            () => canvas.DrawLine(-56, -67, -10, -67, Brush.Line(White, 3)), rim: 7);
        canvas.At(0, -15, () => Shell(canvas, Plaster with { Deep = tone.Light, Dark = tone.Dark }), scale: .62f);

        foreach (var (x, y, size) in new[] { (48, -76, 15), (-38, 62, 10), (50, 14, 9) }.Take((tier + 1) / 2))
            canvas.DrawPath(Shapes.Star(x, y, size, size * .28f, points: 4), Brush.Fill(White));
    }

    static void Laurel(SKCanvas canvas, Tone tone, int leaves)
    {
        for (int i = leaves - 1; i >= 0; i--)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(22 + i * 14));
            canvas.At(92 * sin, 96 * cos - 8,
                () => canvas.Inked(Svg("M0 0Q16-16 38 0Q16 14 0 0Z"), tone, rim: 5), turn: -22 - i * 12);
        }
    }

    static void Wing(SKCanvas canvas, Tone tone)
    {
        foreach (var (y, turn, scale) in new[] { (6, 8, .8f), (-8, -12, .98f), (-22, -32, 1.14f), (-34, -52, 1.14f) })
            canvas.At(40, y, () => canvas.Inked(Svg("M0-11Q44-20 72-4Q52 18 0 11Z"), tone, rim: 6), turn, scale);
    }

    static void Flame(SKCanvas canvas)
    {
        using var flame = Svg("M-40-62Q-52-86-30-102Q-28-90-18-88Q-20-108 4-118Q2-102 18-94Q26-96 28-106Q52-86 40-62Z");
        canvas.Inked(flame, Sun with { Light = Coral.Base, Base = Sun.Base, Dark = Coral.Dark },
            () => canvas.DrawPath(Svg("M-18-62Q-22-80 0-96Q22-80 18-62Z"), Brush.Fill(Sun.Light)), rim: 6);
    }

    static void Crown(SKCanvas canvas)
    {
        canvas.Inked(Figure(-38, -66, -46, -102, -20, -86, 0, -108, 20, -86, 46, -102, 38, -66), Sun, rim: 6);
        foreach (var (x, y) in new[] { (-46, -103), (0, -109), (46, -103) }) canvas.Puffs(Mint, (x, y, 5));
    }

    /// <summary>A scallop, 100 across around the origin.</summary>
    static void Shell(SKCanvas canvas, Tone tone)
    {
        canvas.Inked(Svg("M-22 26H22L18 43H-18Z"), tone, rim: 7);
        canvas.Inked(Svg("M0 38L-40 8Q-54-8-38-20Q-36-40-16-36Q0-52 16-36Q36-40 38-20Q54-8 40 8Z"), tone, () =>
        {
            foreach (var (x, y) in new[] { (-38, -20), (-16, -36), (16, -36), (38, -20) })
                canvas.DrawLine(x * .15f, 30, x, y, Brush.Line(tone.Dark.WithAlpha(120), 3.5f));
            canvas.DrawPath(Svg("M-29-22Q-27-29-21-28M-7-33Q0-38 6-34"), Brush.Line(White.WithAlpha(230), 4));
        }, rim: 7);
    }
}
