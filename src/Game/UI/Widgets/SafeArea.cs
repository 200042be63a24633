using System.Numerics;
using Engine.Input;
using Engine.UI;

namespace Core.UI;

/// <summary>Fills the parent, but keeps clear of a display's notch and of half its home indicator.</summary>
[ExecutionOrder(-100)]
public sealed class SafeArea : Component
{
    [Authored] float m_maxTopOffset = 1000;
    [Authored] float m_maxBottomOffset = 1000;

    public override void OnStart() => ApplyVerticalSafeArea();

    public void ApplyVerticalSafeArea()
    {
        var (canvas, rect) = (Canvas.Of(Owner), Rect.Of(Owner));
        if (canvas == null || rect == null) return;
        (rect.AnchorMin, rect.AnchorMax, Owner.LocalScale) = (Vector2.Zero, Vector2.One, Vector3.One);
        var safe = Screen.SafeArea;
        float unitsPerPixel = canvas.Root.ReferenceSize.Y / Screen.Height;
        float bottom = safe.Y / 2 * unitsPerPixel, top = (Screen.Height - safe.Max.Y) * unitsPerPixel;
        if (!float.IsFinite(bottom) || !float.IsFinite(top))
        {
            Log.Warning($"[SafeArea] bad units bottom={bottom} top={top} screen={Screen.Width}x{Screen.Height} safeArea={safe}");
            return;
        }

        rect.SetOffsets(
            new Vector2(0, Math.Clamp(bottom, 0, m_maxBottomOffset)), new Vector2(0, -Math.Clamp(top, 0, m_maxTopOffset)));
    }
}
