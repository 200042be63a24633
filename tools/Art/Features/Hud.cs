using Art.Atlas;
using Art.Icons;
using Art.Look;

namespace Art.Features;

/// <summary>The level's plate in the colours of hard levels, and the hand of the first level's hint.</summary>
sealed class Hud : FeatureArt
{
    protected override IEnumerable<Picture> Sprites() =>
    [
        Plate("plate-hard", Palette.Coral),
        Plate("plate-super-hard", Palette.Grape),
        Icon.Make("hand", canvas => Emoji.Draw(canvas, "backhand-index-pointing-up"), 2),
    ];

    static Picture Plate(string name, Tone tone) =>
        new(name, 380, 118, (canvas, body) => Ui.Menu.Plate(canvas, body, Palette.White, tone.Base, tone.Deep))
        {
            Slice = Slice.Even(48)
        };
}
