using Core.LiveOps;
using Core.Texts;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.News.UI;

/// <summary>
/// A gift from the server, with the sender's words on a note. A long note takes room from the gifts, and then scrolls.
/// </summary>
public sealed class NewsRewardsPopup : RewardResultsPopup
{
    [Authored] Text m_messageText = null!;
    [Authored] Rect m_note = null!;
    [Authored] ScrollView m_noteScroll = null!;

    /// <summary>Where the gifts lie, below the note.</summary>
    [Authored] Rect m_giftRoom = null!;

    [Authored] float m_maxNoteHeight = 440;

    /// <summary>Above and below the text.</summary>
    [Authored] float m_noteMargins = 78;

    /// <summary>For the note and the gifts together.</summary>
    [Authored] float m_roomHeight = 740;

    protected override void OnOpen(ResultsShowing results)
    {
        m_messageText.Value = string.IsNullOrWhiteSpace(results.Detail) ? Loc.Get("news.no_message") : results.Detail.Trim();
        m_note.Height = MathF.Min(m_messageText.PreferredHeight + m_noteMargins, m_maxNoteHeight);
        m_giftRoom.Height = m_roomHeight - m_note.Height;
        m_noteScroll.VerticalPosition = 1;
        base.OnOpen(results);
    }
}
