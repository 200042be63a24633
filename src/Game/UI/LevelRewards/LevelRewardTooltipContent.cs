using Core.Gameplay;
using Core.LiveOps;
using Core.Texts;
using Engine.UI;

namespace Core.UI;

/// <summary>What a hard level is worth: a sentence, and coins and the points of events centred in one line.</summary>
public sealed class LevelRewardTooltipContent : Component
{
    const string HeaderKey = "play_popup.reward_badge.tooltip";

    [Authored] LevelRewardConfig? m_rewardConfig;
    [Authored] Text? m_headerText;
    [Authored] string m_headerFallback = "Level rewards for events and tournaments will be multiplied by {n}!";
    [Authored] Rect? m_rowContainer;
    [Authored] RewardRow m_coinRow = new();

    /// <summary>The gap shrinks where the rows wouldn't fit.</summary>
    [Authored] float m_rowGap = 44;

    readonly List<RewardRow> m_eventRows = [];

    public override void OnEnable() => Refresh();

    public void Refresh()
    {
        var difficulty = LevelDifficultyResolver.Resolve(PlayerLevel.Value);
        int multiplier = LevelRewardMultiplierFeature.GetMultiplier(difficulty);
        if (m_headerText != null)
        {
            string name = Loc.Get(difficulty == LevelDifficulty.SuperHard ? "hud.super_hard" : "hud.hard");
            m_headerText.Value = Loc.GetRequired(HeaderKey, ("difficulty", name), ("n", multiplier))
                ?? m_headerFallback.Replace("{n}", $"{multiplier}");
        }

        m_coinRow.Show(LevelRewardMultiplierFeature.GetReward(m_rewardConfig, difficulty));
        foreach (var (index, points) in Service.Services.OfType<IEventPoints>().Index())
        {
            if (index == m_eventRows.Count) m_eventRows.Add(m_coinRow.Copy());
            m_eventRows[index].Icon!.Sprite = points.PointsIcon;
            m_eventRows[index].Show(points.PointsAtStakeFor(difficulty));
        }

        LayOut([.. m_eventRows.Prepend(m_coinRow).Where(static row => row.IsShown)]);
    }

    void LayOut(RewardRow[] rows)
    {
        float width = rows.Sum(static row => row.Span.Width), gap = m_rowGap;
        if (rows.Length > 1 && m_rowContainer != null)
            gap = MathF.Min(gap, MathF.Max(0, (m_rowContainer.Width - width) / (rows.Length - 1)));
        float x = -(width + gap * (rows.Length - 1)) / 2;
        foreach (var row in rows)
        {
            row.Root!.AnchoredPosition = row.Root.AnchoredPosition with { X = x - row.Span.Left };
            x += row.Span.Width + gap;
        }
    }
}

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

    public RewardRow Copy()
    {
        var copy = Root!.Owner.Clone(Root.Owner.Parent);
        return new RewardRow
        {
            Root = copy.Get<Rect>(),
            Icon = copy.Find(Icon!.Owner.Name)!.Get<Image>(),
            Amount = copy.Find(Amount!.Owner.Name)!.Get<Text>(),
        };
    }

    /// <summary>A row is hidden when there is nothing to win.</summary>
    public void Show(int amount)
    {
        if (Root == null) return;
        Root.Owner.SetActive(amount > 0);
        if (Amount != null) Amount.Value = $"+{NumberFormat.Grouped(amount)}";
    }
}
