using System.Text.Json;
using System.Text.Json.Serialization;
using DorvoBrumo.Backend;

namespace DorvoBrumo.Referrals;

/// <summary>
/// The ladder of invitations, as the server sends it; there is no built-in one. After its steps the prestige steps repeat for ever.
/// </summary>
public sealed class InviteFriendsConfig
{
    public const string ConfigKey = "invite_friends_config";
    public const int NoChest = -1;

    const string ConditionPrefix = "win_levels_";
    const int DefaultConditionLevel = 25;

    static readonly HashSet<string> s_warnedBadPayloads = [];
    static string? s_cachedRaw;
    static InviteFriendsConfig? s_cached;

    /// <summary>Cached while the text is unchanged; null without a valid document.</summary>
    public static InviteFriendsConfig? Current
    {
        get
        {
            string? raw = ReadFetchedRaw();
            if (raw != s_cachedRaw) (s_cachedRaw, s_cached) = (raw, Parse(raw));
            return s_cached;
        }
    }

    /// <summary>The number of levels that players are told a friend has to win.</summary>
    public static int ShownConditionLevel => Current is { ConditionLevel: > 0 and var level } ? level : DefaultConditionLevel;

    [JsonPropertyName("unlock_level")] public int UnlockLevel { get; init; }

    /// <summary>What a friend has to complete to count, such as "win_levels_25".</summary>
    [JsonPropertyName("condition")] public string? Condition { get; init; }

    [JsonPropertyName("steps")] public IReadOnlyList<StepEntry> Steps { get; init; } = [];

    [JsonPropertyName("prestige_steps")] public IReadOnlyList<PrestigeStepEntry> PrestigeSteps { get; init; } = [];

    public int ConditionLevel => ParseReachLevel(Condition);

    public int StepCount => Steps.Count;

    public int PrestigeStepCount => PrestigeSteps.Count;

    public bool HasPrestige => PrestigeStepCount > 0;

    public int PrestigeCycleSum => PrestigeSteps.Sum(static step => step.Invites);

    public static int ParseReachLevel(string? condition) =>
        condition != null && condition.StartsWith(ConditionPrefix, StringComparison.Ordinal)
        && int.TryParse(condition.AsSpan(ConditionPrefix.Length), out int level) ? Math.Max(0, level) : 0;

    /// <summary>Null for a text that is blank or invalid; the latter is reported once.</summary>
    public static InviteFriendsConfig? Parse(string? raw)
    {
        if (string.IsNullOrWhiteSpace(raw)) return null;
        string? fault;
        try
        {
            var config = LenientJson.Read<InviteFriendsConfig>(raw);
            fault = config == null ? "the JSON reader returned null" : config.FindFault();
            if (fault == null) return config;
        }
        catch (JsonException exception) { fault = exception.Message; }

        if (s_warnedBadPayloads.Add(raw))
            Log.Warning($"[InviteFriendsConfig] Invalid '{ConfigKey}' ({fault}); the feature stays hidden.");
        return null;
    }

    public bool IsStepIndexValid(int index) => index >= 0 && (index < StepCount || HasPrestige);

    public Entry GetStep(int index) => index < StepCount ? Steps[index] : PrestigeSteps[(index - StepCount) % PrestigeStepCount];

    /// <summary>The invitations that all steps up to and including this one need.</summary>
    public int GetCumulativeTarget(int index)
    {
        int sum = Steps.Take(index + 1).Sum(static step => step.Size);
        if (index < StepCount) return sum;
        var (cycles, rest) = Math.DivRem(index - StepCount + 1, PrestigeStepCount);
        return sum + cycles * PrestigeCycleSum + PrestigeSteps.Take(rest).Sum(static step => step.Size);
    }

    static string? ReadFetchedRaw() => BackendService.Instance.RemoteConfig.GetString(ConfigKey, null);

    string? FindFault()
    {
        if (StepCount == 0) return "steps is empty";
        foreach (var (i, step) in Steps.Index())
        {
            if (step == null) return $"steps[{i}] is missing";
            if (step.Size < 1)
                return $"steps[{i}].required_invites={step.Size} must be at least 1 (the step's own count, not a running total)";
            if (step.Rewards.Count == 0) return $"steps[{i}].rewards is empty";
        }

        foreach (var (i, step) in PrestigeSteps.Index())
        {
            if (step is not { Size: > 0 }) return $"prestige_steps[{i}].invites must be at least 1";
            if (step.Rewards.Count == 0) return $"prestige_steps[{i}].rewards is empty";
        }

        return null;
    }

    /// <summary>A step of either kind.</summary>
    public abstract class Entry
    {
        /// <summary>The invitations that this step needs by itself.</summary>
        public abstract int Size { get; }

        [JsonPropertyName("chest_type")] public int ChestType { get; init; } = NoChest;

        [JsonPropertyName("rewards")] public IReadOnlyList<RewardEntry?> Rewards { get; init; } = [];
    }

    /// <summary>A step of the ladder.</summary>
    public sealed class StepEntry : Entry
    {
        [JsonPropertyName("required_invites")] public int RequiredInvites { get; init; }

        public override int Size => RequiredInvites;
    }

    /// <summary>A step of the cycle behind the ladder.</summary>
    public sealed class PrestigeStepEntry : Entry
    {
        [JsonPropertyName("invites")] public int Invites { get; init; }

        public override int Size => Invites;
    }

    /// <summary>An amount of the resource of that name, such as "coin".</summary>
    public sealed record RewardEntry(string? Type, long Amount);
}
