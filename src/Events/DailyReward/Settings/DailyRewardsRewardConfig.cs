namespace Core.LiveOps.DailyReward;

/// <summary>The pool of cards as it ships; a remote document with cards replaces it.</summary>
public sealed class DailyRewardsRewardConfig : DataAsset
{
    /// <summary>The cards on the board. A pool may hold more.</summary>
    public const int CardCount = 9;

    [Authored] List<DailyRewardCardSnapshot> m_cards = [];
    [Authored] int m_contentVersion = 1;

    public DailyRewardBundleDto Document => field ??= new()
    {
        ContentVersion = Math.Max(1, m_contentVersion),
        Cards = m_cards.Count == 0 ? null : m_cards.ConvertAll(static card =>
            card.Reward != null ? DailyRewardCardDto.From(card.Reward, Math.Max(0, card.Weight)) : null),
    };
}
