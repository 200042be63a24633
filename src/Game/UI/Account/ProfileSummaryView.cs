using Core.Texts;
using Engine.Loop;
using Engine.UI;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.UI;

/// <summary>A card that says whose game it is and how far it has come.</summary>
public sealed class ProfileSummaryView : Component
{
    const string Unknown = "-";

    [Authored] AvatarView m_avatar = null!;
    [Authored] Text m_name = null!;
    [Authored] Text m_level = null!;

    /// <summary>If null, the number is part of the level's text.</summary>
    [Authored] Text? m_levelCount;

    [Authored] Text m_lastPlayed = null!;
    [Authored] Text? m_coins;

    public void SetLocal() => Set(
        PlayerProfile.Icon, PlayerProfile.Frame, PlayerProfile.Name, PlayerLevel.Value,
        Time.LocalNow.DateTime, Config.Get("Int_Coin", 0));

    public void SetRemote(PlayerAccountSummary summary)
    {
        int icon = int.TryParse(summary.ProfilePicture?.Value, out int number) ? number : 0;
        DateTime? lastPlayed = summary.LastLoginAt is { } utc
            ? TimeZoneInfo.ConvertTimeFromUtc(DateTime.SpecifyKind(utc, DateTimeKind.Utc), Time.Provider.LocalTimeZone)
            : null;
        Set(icon, summary.ProfilePicture?.FrameId ?? 0, summary.Username, summary.Level, lastPlayed, summary.Coins);
    }

    public void Set(int icon, int frame, string? username, int level, DateTime? lastPlayed, int coins)
    {
        m_avatar.Show(icon, frame);
        m_name.Value = string.IsNullOrEmpty(username) ? Unknown : username;
        m_level.Value = m_levelCount != null ? Loc.Get("profile.level") : Loc.Get("account.level_format", ("level", level));
        if (m_levelCount != null) m_levelCount.Value = $"{level}";
        string date = lastPlayed?.ToString(Loc.Get("account.date_pattern")) ?? Unknown;
        m_lastPlayed.Value = Loc.Get("account.last_played_format", ("date", date));
        if (m_coins != null) m_coins.Value = NumberFormat.Grouped(coins);
    }
}
