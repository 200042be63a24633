/*
 * Draws two sprites, a framed sky over the sea and a face riding a rocket. Both are painted by
 * inline callbacks, in which later calls cover earlier ones.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;

namespace Art.Features;

/// <summary>The mascot leaves for a newer version, on a rocket over the sea.</summary>
sealed class ForcedUpdate : FeatureArt
{
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("sky", 804, 420, (canvas, body) => Seaside.Framed(canvas, body, () =>
        {
            Seaside.Sky(canvas, body, 340, Seaside.Noon);
            Seaside.Cloud(canvas, 130, 100, 1);
            Seaside.Cloud(canvas, 690, 190, .85f);
            // The sea starts at 340, the height also given to Sky, so both must move together.
            Seaside.Sea(canvas, body, 340);
            canvas.Part(110, 312, 130, island => Emoji.Draw(island, "desert-island"));
            canvas.Part(690, 336, 90, boat => Emoji.Draw(boat, "sailboat"));
        })),
        new("rider", 380, 380, (canvas, _) =>
        {
            canvas.Part(200, 230, 320, rocket => Emoji.Draw(rocket, "rocket"), turn: 20);
            // Drawn after the rocket so that the face sits in front of it.
            canvas.Part(168, 112, 160, Balls.Face, turn: -14);
        }),
    ];
}
