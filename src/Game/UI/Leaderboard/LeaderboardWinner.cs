using Engine.UI;

namespace Core.UI;

/// <summary>One of the three players on the podium above the leaderboard's rows.</summary>
public sealed class LeaderboardWinner : Component
{
    [Authored] AvatarView m_avatar = null!;
    [Authored] Text m_nameText = null!;

    public void Bind(in LeaderboardUserEntry.Entry entry)
    {
        m_avatar.ShowWrapped(entry.IconIndex, entry.FrameIndex);
        m_nameText.Value = GuestName.Or(entry.Name);
    }
}
