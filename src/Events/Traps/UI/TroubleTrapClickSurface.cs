using System.Numerics;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.Traps;

/// <summary>Makes a button take touches even if it has nothing to show.</summary>
public static class TroubleTrapClickSurface
{
    public static void Ensure(Button? button)
    {
        if (button == null) return;
        if (!button.Owner.TryGet(out Graphic? graphic))
        {
            var surface = new SceneObject("ClickSurface", button.Owner);
            var rect = surface.Add<Rect>();
            (rect.AnchorMin, rect.AnchorMax, rect.SizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero);
            graphic = surface.Add<Image>();
            graphic.Color = default(Color);
        }

        graphic.CatchesTouches = true;
        if (button.Graphic == null) button.Graphic = graphic;
    }
}
