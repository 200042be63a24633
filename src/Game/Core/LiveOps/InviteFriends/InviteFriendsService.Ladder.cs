/*
 * Works out from stored counters and completed referrals which step the player is on and how many
 * can be paid. TotalInvites less ConsumedInvites is what is free for the steps from ClaimedSteps
 * on, and PendingStepCount spends that remainder step by step. The steps come from the current
 * document, whose rewards are parsed once and kept until another document arrives.
 * EnsureClaimBasis ties the used invitations to an account and a condition, and lowers their
 * number when either changes.
 */
using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using DorvoBrumo.Referrals;
using static Foundation.Config;

namespace Core.LiveOps.InviteFriends;

/// <summary>Where the player stands. Steps are claimed in their order, and each uses up its invitations.</summary>
public sealed partial class InviteFriendsService
{
    const string ClaimedStepsKey = "invite_friends_claimed_steps", ConsumedInvitesKey = "invite_friends_consumed_invites";
    const string BonusInvitesKey = "invite_friends_bonus_invites", ClaimBasisKey = "invite_friends_claim_basis";

    /// <summary>
    /// Keeps the warning to one for each unknown name, as rewards are read again with each new
    /// document.
    /// </summary>
    readonly HashSet<string> m_warnedRewardTypes = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<InviteFriendsConfig.Entry, List<Reward>> m_stepRewards = [];

    InviteFriendsConfig? m_rewardsConfig;
    (string? PlayerId, string? Condition) m_basis;

    public int ClaimedSteps
    {
        get => Count(ClaimedStepsKey);
        private set => Set(ClaimedStepsKey, value, ConfigFlags.Synced);
    }

    public int ConsumedInvites
    {
        get => Count(ConsumedInvitesKey);
        private set => Set(ConsumedInvitesKey, value, ConfigFlags.Synced);
    }

    public int BonusInvites
    {
        get => Count(BonusInvitesKey);
        private set => Set(BonusInvitesKey, value, ConfigFlags.Synced);
    }

    public bool TutorialInviteGranted => BonusInvites > 0;

    /// <summary>
    /// A negative count from the referral service is taken as none, so it can't eat up the bonus.
    /// </summary>
    public int TotalInvites => BonusInvites + Math.Max(0, ReferralService.Instance.GetCompletedCount(Config?.Condition));

    public int StepCount => Config?.StepCount ?? 0;

    public bool HasPrestige => Config?.HasPrestige ?? false;

    /// <summary>
    /// Without a document the comparison is null == false, so the ladder doesn't count as complete.
    /// </summary>
    public bool IsLadderComplete => Config?.IsStepIndexValid(ClaimedSteps) == false;

    public StepView CurrentStep => GetStepView(ClaimedSteps, ConsumedInvites);

    /// <summary>A step without a known reward holds up all later ones until the document is corrected.</summary>
    public int PendingStepCount
    {
        get
        {
            if (!IsPlayerSaveSettled) return 0;
            int first = ClaimedSteps, step = first;
            // With sizes 1, 2 and 3, nothing claimed and 4 invitations, 3 are left after the first
            // step and 1 after the second; the third needs 3, so 2 steps are pending. Past the end
            // of the ladder the size falls back to 1, and it is the empty reward list that stops
            // the walk.
            for (int left = TotalInvites - ConsumedInvites; left >= GetStepSize(step) && GetStepRewards(step).Count > 0; step++)
                left -= GetStepSize(step);
            return step - first;
        }
    }

    public bool HasPendingClaim => PendingStepCount > 0;

    public int ReachedSteps => ClaimedSteps + PendingStepCount;

    /// <summary>The pending steps that the screen hasn't shown yet.</summary>
    public int UncollectedStepCount => Math.Max(0, PendingStepCount - Math.Max(0, PopupCollectedSteps - ClaimedSteps));

    /// <summary>
    /// A missing step has size 1, so a bar's target doesn't become 0.
    /// </summary>
    public int GetStepSize(int stepIndex) => FindStep(stepIndex)?.Size ?? 1;

    public int GetStepChestType(int stepIndex) => FindStep(stepIndex)?.ChestType ?? InviteFriendsConfig.NoChest;

    public IReadOnlyList<Reward> GetStepRewards(int stepIndex)
    {
        if (FindStep(stepIndex) is not { } step) return [];
        // The cache is keyed by the document's entries, so it is emptied as soon as Config is
        // another object.
        if (m_rewardsConfig != Config) m_stepRewards.Clear();
        m_rewardsConfig = Config;
        return m_stepRewards.TryGetValue(step, out var rewards) ? rewards : m_stepRewards[step] = ReadRewards(step);
    }

    /// <summary>The step that these counters point at; the last one, and full, if the ladder ends before.</summary>
    public StepView GetStepView(int claimedSteps, int consumedInvites)
    {
        bool complete = Config?.IsStepIndexValid(claimedSteps) == false;
        // Without prestige the index stops at the last step: with 5 steps claimed of 5 it is 4,
        // and the bar is full. Without a document it is -1, which gives no rewards and a target of
        // 1.
        int index = HasPrestige ? claimedSteps : Math.Min(claimedSteps, StepCount - 1), target = GetStepSize(index);
        // Surplus invitations don't overfill the bar: 7 free ones against a target of 3 show as 3.
        int progress = complete ? target : Math.Clamp(TotalInvites - consumedInvites, 0, target);
        return new StepView(index, target, progress, complete, GetStepRewards(index), GetStepChestType(index));
    }

    InviteFriendsConfig.Entry? FindStep(int index) =>
        Config is { } config && config.IsStepIndexValid(index) ? config.GetStep(index) : null;

    List<Reward> ReadRewards(InviteFriendsConfig.Entry step)
    {
        List<Reward> rewards = [];
        foreach (var entry in step.Rewards)
        {
            // A null entry gets a name that doesn't parse, so the entry is known to exist where
            // its amount is read.
            string name = string.IsNullOrWhiteSpace(entry?.Type) ? "<empty>" : entry.Type;
            // TryParse also accepts plain numbers such as "999", which IsDefined then turns away.
            if (Enum.TryParse(name, ignoreCase: true, out GameResourceType type) && Enum.IsDefined(type))
                rewards.Add(new Reward(type, entry!.Amount));
            else if (m_warnedRewardTypes.Add(name))
                Log.Warning($"{LogTag} Unknown reward type '{name}'; its step waits for a config fix.");
        }

        return rewards;
    }

    /// <summary>
    /// Resets the consumed invitations when the account or the condition changes, since friends are then counted from zero.
    /// </summary>
    void EnsureClaimBasis(string? condition)
    {
        string playerId = BackendService.Instance.PlayerId;
        // This runs at every tick, so the pair in memory spares reading the stored basis while
        // nothing has changed.
        if (string.IsNullOrWhiteSpace(playerId) || string.IsNullOrWhiteSpace(condition) || m_basis == (playerId, condition)) return;
        m_basis = (playerId, condition);

        string basis = $"{playerId}|{condition}", stored = Get(ClaimBasisKey, "");
        if (stored == basis) return;
        Set(ClaimBasisKey, basis, ConfigFlags.Synced);
        // A first basis is only recorded. There is nothing to compare it with, so the used
        // invitations stay.
        if (stored.Length == 0 || ConsumedInvites < 1) return;
        // The bonus isn't tied to friends, so its use remains: with 6 used and a bonus of 1, 1
        // stays used. If 6 stayed, the first five new friends would count for nothing.
        ConsumedInvites = Math.Min(ConsumedInvites, BonusInvites);
        Log.Message($"{LogTag} Claim basis changed ({stored} -> {basis}); step progress restarts at {ConsumedInvites}, "
            + "claimed steps kept.");
        SaveAndAnnounce();
    }

    /// <summary>A step as the bar shows it.</summary>
    public readonly record struct StepView(
        int Index, int Target, int Progress, bool Complete, IReadOnlyList<Reward> Rewards, int ChestType);
}
