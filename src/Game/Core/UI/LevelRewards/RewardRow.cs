using Core.Texts;
using Engine.UI;

namespace Core.UI;

/// <summary>An icon and an amount in the tooltip of a hard level.</summary>
public sealed class RewardRow
{
    [Authored] public Rect? Root { get; set; }

    [Authored] public Image? Icon { get; set; }

    [Authored] public Text? Amount { get; set; }

    public bool IsShown => Root != null && Root.Owner.ActiveSelf;

    /// <summary>What icon and text really cover, in the row's own space.</summary>
    public (float Left, float Width) Span
    {
        get
        {
            float left = float.MaxValue, right = float.MinValue;
            if (Icon != null) Include(Icon.Rect, Icon.Rect.Width);
            if (Amount != null) Include(Amount.Rect, MathF.Min(Amount.PreferredWidth, Amount.Rect.Width));
            return left <= right ? (left, right - left) : default;

            void Include(Rect part, float width)
            {
                if (!part.Owner.ActiveSelf) return;
                float scale = part.Owner.LocalScale.X, start = part.Owner.LocalPosition.X + scale * part.Area.X;
                (left, right) = (MathF.Min(left, start), MathF.Max(right, start + scale * width));
            }
        }
    }

    /// <summary>A row is hidden when there is nothing to win.</summary>
    public void Show(int amount)
    {
        if (Root == null) return;
        Root.Owner.SetActive(amount > 0);
        if (Amount != null) Amount.Value = $"+{NumberFormat.Grouped(amount)}";
    }
}
