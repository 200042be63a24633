using System.Numerics;
using Core.Economy;
using Core.LiveOps.DailyTask;
using Core.UI;
using Engine.Assets;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.LiveOps;

/// <summary>
/// The results popup of all events and offers; each gives it a skin of features/live-ops/Results. Rewards pop in one after the
/// other, and on Claim each flies to its place in the menu. The popup itself pays nothing.
/// </summary>
public partial class RewardResultsPopup : ResultsPopup
{
    readonly List<UIRewardItem> m_tiles = [];

    /// <summary>All that fades; the tiles lie above it.</summary>
    [Authored] CanvasGroup m_canvasGroup = null!;

    [Authored] Button m_claimButton = null!;
    [Authored] Rect m_flyLayer = null!;

    /// <summary>The game's plain reward tile unless the skin has its own.</summary>
    [Authored] SceneObject? m_rewardItemTemplate;

    /// <summary>Shows the text of the key <see cref="m_messagePrefix"/> + the showing's detail, if there is a prefix.</summary>
    [Authored] LocalizedText? m_message;

    [Authored] string m_messagePrefix = "";
    [Authored] float m_fadeInDuration = 0.25f;
    [Authored] float m_itemStagger = 0.12f;
    [Authored] float m_itemPopDuration = 0.25f;
    [Authored] JTEase m_popEase = JTEase.OutBack;
    [Authored] JTEase m_fadeEase = JTEase.OutQuad;

    /// <summary>The largest scales; tiles get smaller where they wouldn't fit.</summary>
    [Authored] float m_rewardItemScale = 2, m_singleRewardItemScale = 2.5f;

    [Authored] bool m_announcesDailyTasks = true;
    [Authored] Feedback? m_popFeedback;

    bool m_claiming;

    public override void OnCreate() => m_claimButton.Clicked.Add(OnClaimClicked);

    [Callable]
    public void OnClaimClicked()
    {
        if (m_claiming || Results is not { } results) return;
        (m_claiming, m_claimButton.Interactable) = (true, false);

        // Timed rewards start when their tile lands.
        using (TimedRewards.DeferActivation()) results.Claim();
        if (m_announcesDailyTasks)
            Guard(static () => DailyTaskService.Instance.AnnounceNewCompletions(AnnouncementSource.ResultClaim));
        if (Results == results) RunGuarded(() => CollectAsync(results));
    }

    protected override void OnOpen(ResultsShowing results)
    {
        (m_claiming, m_claimButton.Interactable) = (false, false);
        (m_canvasGroup.Alpha, m_canvasGroup.BlocksTouches) = (0, true);
        if (m_message != null && m_messagePrefix.Length > 0) m_message.Key = m_messagePrefix + results.Detail;
        float scale = LayOutTiles(results.Rewards);
        RunGuarded(() => RevealAsync(scale));
    }

    protected override void OnResultsClosed()
    {
        foreach (var tile in m_tiles) tile.Owner.Destroy();
        m_tiles.Clear();
        TimedRewards.ActivateAllBanked();
    }

    /// <summary>In centred rows of about equal length.</summary>
    /// <returns>The scale at which they fit.</returns>
    float LayOutTiles(IReadOnlyList<Reward> rewards)
    {
        if (m_rewardItemTemplate == null) m_rewardItemTemplate = Assets.Load<SceneObject>("features/rewards/RewardItem");
        int rows = Math.Max(1, (int)MathF.Sqrt(rewards.Count)), columns = Math.Max(1, (rewards.Count + rows - 1) / rows);
        float pitch = m_rewardItemTemplate.Get<Rect>()!.Width * 1.1f;
        float scale = MathF.Min(rewards.Count == 1 ? m_singleRewardItemScale : m_rewardItemScale,
            MathF.Min(m_flyLayer.Width / columns, m_flyLayer.Height / rows) / pitch);

        foreach (var (index, reward) in rewards.Index())
        {
            var (row, column) = Math.DivRem(index, columns);
            int inRow = Math.Min(columns, rewards.Count - row * columns);
            var tile = m_rewardItemTemplate.Clone(m_flyLayer.Owner).Get<UIRewardItem>()!;
            tile.SetData(reward, showParticle: true);
            tile.Get<Rect>()!.AnchoredPosition = new Vector2(column - (inRow - 1) / 2f, (rows - 1) / 2f - row) * pitch * scale;
            tile.Owner.LocalScale = Vector3.Zero;
            m_tiles.Add(tile);
        }

        return scale;
    }

    async Promise RevealAsync(float scale)
    {
        int showing = Showing;
        await m_canvasGroup.JTAlpha(1, m_fadeInDuration, m_fadeEase);
        for (int i = 0; IsStillShowing(showing) && i < m_tiles.Count; i++)
        {
            _ = m_tiles[i].Owner.JTScale(new Vector3(scale), m_itemPopDuration, m_popEase);
            m_popFeedback?.Play();
            await Promise.Wait(i < m_tiles.Count - 1 ? m_itemStagger : m_itemPopDuration);
        }

        if (IsStillShowing(showing) && !m_claiming) m_claimButton.Interactable = true;
    }
}
