using Core.LiveOps;
using Core.Texts;
using Engine.UI;

namespace Core.News.UI;

/// <summary>A gift from the server, with the sender's words on a note.</summary>
public sealed class NewsRewardsPopup : RewardResultsPopup
{
    [Authored] Text m_messageText = null!;

    protected override void OnOpen(ResultsShowing results)
    {
        base.OnOpen(results);

        m_messageText.Value = string.IsNullOrWhiteSpace(results.Detail) ? Loc.Get("news.no_message") : results.Detail.Trim();
    }
}
