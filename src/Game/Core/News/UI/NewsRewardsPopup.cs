using Core.LiveOps;
using Engine.UI;

namespace Core.News.UI;

/// <summary>A gift from the server, with the sender's words on a note.</summary>
public sealed class NewsRewardsPopup : RewardResultsPopup
{
    [Authored] Text m_messageText = null!;

    protected override void OnOpen(ResultsShowing results)
    {
        base.OnOpen(results);

        // With a blank in front, a message that begins with "@" isn't taken for a key.
        string message = results.Detail?.Trim() ?? "";
        m_messageText.Value = message.Length == 0 ? "@news.no_message" : message.StartsWith('@') ? " " + message : message;
    }
}
