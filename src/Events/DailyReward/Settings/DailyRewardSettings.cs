namespace Core.LiveOps.DailyReward;

/// <summary>The tuning of the daily cards: an accepted remote document over the shipped asset over the defaults.</summary>
public sealed class DailyRewardSettings : LiveOpsSettings
{
    DailyRewardSettings(DailyRewardBundleDto? remote, DailyRewardBundleDto? local)
    {
        ContentVersion = Math.Max(1, remote?.ContentVersion ?? local?.ContentVersion ?? 1);
        UnlockLevel = Math.Max(1, remote?.UnlockLevel ?? local?.UnlockLevel ?? 35);
        AutoStart = remote?.AutoStart ?? local?.AutoStart ?? true;
        StartsAtAppOpen = remote?.StartsAtAppOpen ?? local?.StartsAtAppOpen ?? true;
        MinSession = Math.Max(1, remote?.MinSession ?? local?.MinSession ?? 2);
        UseLocalTime = remote?.UseLocalTime ?? local?.UseLocalTime ?? true;
        DurationHours = Math.Max(1, remote?.DurationHours ?? local?.DurationHours ?? 24);
        CooldownHours = Math.Max(0, remote?.CooldownHours ?? local?.CooldownHours ?? 0);
        Cards = (remote?.Cards ?? local?.Cards ?? []).ConvertAll(static card =>
            new DailyRewardCardSnapshot { Reward = card?.ToShopReward(), Weight = card?.Weight ?? 0 });
        Source = remote?.Cards != null ? LiveOpsConfigSource.Remote
            : Cards.Count > 0 ? LiveOpsConfigSource.Asset : LiveOpsConfigSource.Defaults;
    }

    public int UnlockLevel { get; }
    public bool AutoStart { get; }
    public bool StartsAtAppOpen { get; }

    /// <summary>How often the player must have opened the game.</summary>
    public int MinSession { get; }

    public bool UseLocalTime { get; }
    public int DurationHours { get; }
    public int CooldownHours { get; }
    public IReadOnlyList<DailyRewardCardSnapshot> Cards { get; }

    public static DailyRewardSettings Resolve(DailyRewardBundleDto? remote, DailyRewardBundleDto? local)
    {
        List<string> problems = [];
        Validate(remote, problems, warnings: null);
        return new(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    public static void Validate(DailyRewardBundleDto? doc, List<string> problems, List<string>? warnings)
    {
        if (doc == null) return;
        if (doc.ContentVersion < 1) problems.Add($"content version {doc.ContentVersion} — must be at least 1");
        if (doc.DurationHours < 1) problems.Add($"duration {doc.DurationHours} hours — must be at least 1");
        if (doc.CooldownHours < 0) warnings?.Add($"cooldown {doc.CooldownHours} hours — runs as 0");
        if (doc.UnlockLevel < 1) warnings?.Add($"unlock level {doc.UnlockLevel} — runs as 1");
        if (doc.MinSession < 1) warnings?.Add($"min session {doc.MinSession} — runs as 1");
        if (doc.Cards != null) ValidatePool(doc.Cards, problems);
    }

    static void ValidatePool(List<DailyRewardCardDto?> cards, List<string> problems)
    {
        if (cards.Count < DailyRewardsRewardConfig.CardCount)
        {
            problems.Add(
                $"the pool has {cards.Count} cards — needs at least {DailyRewardsRewardConfig.CardCount} (the board size), "
                + "so every card can show a distinct reward");
        }

        LiveOpsRewardDtos.Validate(cards.ConvertAll(static card => card?.ToRewardDto()), "the pool", problems, allowEmpty: true);
        long total = 0;
        foreach (var (index, card) in cards.Index())
        {
            if (card?.Weight < 0) problems.Add($"card {index} weighs {card.Weight} — weights must be 0 or more");
            else total += card?.Weight ?? 0;
        }

        if (cards.Count > 0 && total == 0)
            problems.Add("every card weighs 0 — the day's payout can't be drawn, so a run would have nothing to pay out");
        else if (total > int.MaxValue) problems.Add($"the weights total {total} — must fit in {int.MaxValue}");
    }
}
