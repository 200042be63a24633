using Art.Atlas;
using Art.Look;
using static Art.Look.Palette;

namespace Art.Features;

/// <summary>What the events share: the discs of the ranks.</summary>
sealed class LiveOps : FeatureArt
{
    static readonly Tone s_bronze = new("bronze", 0xFFC79A, 0xE08A4C, 0xB05E2A, 0x6E3410);

    protected override IEnumerable<Picture> Sprites() =>
        [Rank("rank-gold", Sun), Rank("rank-silver", Grey), Rank("rank-bronze", s_bronze), Rank("rank", Grape)];

    static Picture Rank(string name, Tone tone) => new(name, 76, 76, (canvas, _) =>
    {
        canvas.DrawCircle(38, 38, 38, Brush.Fill(tone.Dark));
        canvas.DrawCircle(38, 38, 34.5f, Brush.Fall(0, 76, White, tone.Light, tone.Deep));
        canvas.DrawCircle(38, 38, 28, Brush.Fall(10, 66, tone.Deep, tone.Base, tone.Base));
    })
    { Scale = 2 };
}
