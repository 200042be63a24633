using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>Fills the width of its parent up to a limit, and then stays in the middle.</summary>
public sealed class WidthLimit : Component, IRectChanged
{
    [Authored] float m_width = 1080;

    public override void OnEnable() => Apply();

    public void OnRectChanged() => Apply();

    void Apply()
    {
        var rect = Rect.Of(Owner);
        if (rect == null || rect.Parent == null) return;
        float change = MathF.Min(0, m_width - rect.Parent.Width);
        if (!Mathx.Approximately(rect.SizeDelta.X, change)) rect.SizeDelta = rect.SizeDelta with { X = change };
    }
}
