using System.Globalization;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>A row of the leaderboard. Rows are reused, so it keeps nothing of the player whom it shows.</summary>
public sealed class LeaderboardUserEntry : Component
{
    [Authored] Text m_rankText = null!;
    [Authored] Text m_nameText = null!;
    [Authored] Text m_scoreText = null!;
    [Authored] Text m_teamText = null!;
    [Authored] SceneObject m_playerHighlight = null!;
    [Authored] AvatarView m_avatar = null!;
    [Authored] Image m_rankBgImage = null!;

    /// <summary>From rank 1 on; the last serves all further ranks.</summary>
    [Authored] List<LeaderboardRankVisual> m_rankBgEntries = [];

    /// <summary>For the player's own row, whatever its rank.</summary>
    [Authored] LeaderboardRankVisual m_ghostViewEntry = new();

    [Authored] SceneObject m_leagueArea = null!;
    [Authored] Image m_leagueBgImage = null!;
    [Authored] Image m_leagueIconImage = null!;

    /// <summary>From the lowest league on; the last serves all above it.</summary>
    [Authored] List<LeaderboardLeagueVisual> m_leagueVisuals = [];

    /// <summary>The switch of the event that has the leagues.</summary>
    [Authored] string m_leagueSwitch = "";

    [Authored] Image m_bgImage = null!;
    [Authored] Sprite? m_defaultBgSprite;
    [Authored] Sprite? m_selfBgSprite;
    [Authored] Image m_progressBgImage = null!;
    [Authored] Sprite? m_defaultProgressBgSprite;
    [Authored] Sprite? m_selfProgressBgSprite;

    public Rect Rect => m_bgImage.Rect;

    /// <summary>Names come from other players, so markup is disabled.</summary>
    public override void OnCreate() => m_nameText.HasMarkup = m_teamText.HasMarkup = false;

    public void Bind(in Entry entry)
    {
        m_rankText.Value = entry.Rank.ToString(CultureInfo.InvariantCulture);
        m_nameText.Value = GuestName.Or(entry.Name);
        m_scoreText.Value = entry.Level.ToString(CultureInfo.InvariantCulture);
        m_playerHighlight.SetActive(entry.IsSelf);
        m_teamText.Value = entry.TeamName ?? "";
        m_teamText.Owner.SetActive(!string.IsNullOrEmpty(entry.TeamName));
        m_avatar.ShowWrapped(entry.IconIndex, entry.FrameIndex);
        SetLeagueVisual(Config.Get(m_leagueSwitch, false) ? entry.League : 0);
        SetRankVisual(entry.Rank, entry.IsSelf);
        SetSprite(m_bgImage, entry.IsSelf ? m_selfBgSprite : m_defaultBgSprite);
        SetSprite(m_progressBgImage, entry.IsSelf ? m_selfProgressBgSprite : m_defaultProgressBgSprite);
    }

    void SetLeagueVisual(int league)
    {
        m_leagueArea.SetActive(league > 0);
        if (league < 1) return;
        var visual = m_leagueVisuals[Math.Min(league, m_leagueVisuals.Count) - 1];
        SetSprite(m_leagueBgImage, visual.BgSprite);
        SetSprite(m_leagueIconImage, visual.IconSprite);
    }

    void SetRankVisual(int rank, bool isSelf)
    {
        int count = m_rankBgEntries.Count;
        if (isSelf) ApplyRankVisual(m_ghostViewEntry);
        else if (count > 0) ApplyRankVisual(m_rankBgEntries[(rank < 1 ? count : Math.Min(rank, count)) - 1]);
    }

    void ApplyRankVisual(LeaderboardRankVisual visual)
    {
        SetSprite(m_rankBgImage, visual.BgSprite);
        if (visual.FontMaterial != null) m_rankText.Style = visual.FontMaterial;
        if (visual.NameColor.A > 0) m_nameText.Color = visual.NameColor;
        if (visual.ScoreColor.A > 0) m_scoreText.Color = visual.ScoreColor;
    }

    static void SetSprite(Image image, Sprite? sprite)
    {
        if (sprite != null) image.Sprite = sprite;
    }

    /// <summary>What a row shows.</summary>
    /// <param name="Rank">From 1; 0 for none.</param>
    /// <param name="League">From 1; 0 for none.</param>
    public readonly record struct Entry(
        bool IsSelf, string? Id, string? Name, string? TeamName, int Level, int IconIndex, int FrameIndex, int League,
        int Rank = 0);
}

/// <summary>The badge of a league in a row of the leaderboard.</summary>
public sealed class LeaderboardLeagueVisual
{
    [Authored] public Sprite? BgSprite { get; set; }

    [Authored] public Sprite? IconSprite { get; set; }
}

/// <summary>How a row of a certain rank looks. What is left out, or clear, stays as it is.</summary>
public sealed class LeaderboardRankVisual
{
    [Authored] public Sprite? BgSprite { get; set; }

    [Authored] public TextStyle? FontMaterial { get; set; }

    [Authored] public Color NameColor { get; set; }

    [Authored] public Color ScoreColor { get; set; }
}
