using System.Security.Cryptography;
using System.Text;
using Core.Economy;
using Core.Shop.Data;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.News;

/// <summary>Which records of the news are gifts that this build can pay.</summary>
public static class NewsFeedRules
{
    const string RewardTopic = "reward", NoAdsId = "no_ads";

    public enum Verdict
    {
        Ready,
        OtherTopic,
        PushCommand,
        Claimed,
        UnknownReward,
        Empty,
    }

    /// <param name="unknownId">An unknown reward id, for which the whole record is left to a later build.</param>
    public static Verdict Evaluate(NewsItemDto record, Func<string, bool> isClaimed, Func<string, GameResourceType?> resolve,
        out NewsRewardItem? item, out string? unknownId)
    {
        (item, unknownId) = (null, null);
        if (string.IsNullOrEmpty(record.Id)) return Verdict.OtherTopic;
        if (PushCommandRules.IsPushCommand(record)) return Verdict.PushCommand;
        if (record.Topic != RewardTopic) return Verdict.OtherTopic;
        if (isClaimed(record.Id)) return Verdict.Claimed;
        var grants = new List<Reward>();
        bool announcesNoAds = false;
        foreach (var reward in record.Rewards ?? [])
        {
            if (reward is not { Amount: >= 1 }) continue;
            if (reward.Id == NoAdsId) announcesNoAds = true;
            else if (resolve(reward.Id ?? "") is { } type) grants.Add(new Reward(type, reward.Amount));
            else
            {
                unknownId = reward.Id ?? "";
                return Verdict.UnknownReward;
            }
        }

        if (grants.Count == 0 && !announcesNoAds) return Verdict.Empty;
        item = new NewsRewardItem(record.Id, record.Message ?? "", record.CreatedAtEpochSeconds, record.ExpiresAtEpochSeconds,
            Reward.Aggregate(grants), announcesNoAds);
        return Verdict.Ready;
    }

    /// <summary>The oldest first. Of two records with one id the later in the feed counts.</summary>
    public static List<NewsRewardItem> Pending(IEnumerable<NewsItemDto> feed, Func<string, bool> isClaimed,
        Func<string, GameResourceType?> resolve, Action<NewsItemDto, Verdict, string?>? onSkipped = null)
    {
        var items = new List<NewsRewardItem>();
        foreach (var record in feed.Reverse().DistinctBy(static record => record.Id))
        {
            var verdict = Evaluate(record, isClaimed, resolve, out var item, out string? unknownId);
            if (item != null) items.Add(item);
            else onSkipped?.Invoke(record, verdict, unknownId);
        }

        return [.. items.OrderBy(static item => item.CreatedAtEpochSeconds)];
    }

    /// <summary>A gift's grant id, the same on every device. The hash only gives it its form; nothing is protected by it.</summary>
    public static string GrantIdFor(string newsId) =>
        new Guid(MD5.HashData(Encoding.UTF8.GetBytes("news:" + newsId))).ToString("N");
}
