using Engine.Drawing;
using Engine.UI;

namespace Foundation;

/// <summary>Opacity setters. Invisibly small changes are skipped, since they would cause a needless rebuild.</summary>
public static class UIExtensions
{
    const float SmallestStepSquared = 0.000025f;

    public static T SetAlpha<T>(this T graphic, float alpha) where T : Graphic
    {
        if (Differs(graphic.Color.A, alpha)) graphic.Color = graphic.Color.WithAlpha(alpha);
        return graphic;
    }

    public static SpriteRenderer SetAlpha(this SpriteRenderer sprite, float alpha)
    {
        if (Differs(sprite.Color.A, alpha)) sprite.Color = sprite.Color.WithAlpha(alpha);
        return sprite;
    }

    static bool Differs(float a, float b) => (a - b) * (a - b) >= SmallestStepSquared;
}
