using Art.Atlas;
using Art.Look;

namespace Art.Features;

/// <summary>The empty table of the animation that stands in for video ads; its toys and its cannon are the game's own.</summary>
sealed class Ads : FeatureArt
{
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("table", 520, 220, (canvas, body) => canvas.At(body.MidX, 20, () => Seaside.Table(canvas, 0, 0, 215, 76), scale: 2.4f)),
    ];
}
