using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace DorvoBrumo.Referrals;

/// <summary>The friends whom this player has invited, and how far they have come.</summary>
public sealed partial class ReferralService
{
    const string DebugAdditionalInviteCountKey = "debug_referral_additional_invite_count";
    const int MaxRefereesFetch = 1000;

    readonly List<ReferralAttribution> m_refereeAttributions = [];

    bool m_isFetchingReferees, m_loggedNullRefereesResponse;

    /// <summary>The server has pushed news of a friend.</summary>
    public event Action<ReferralAttribution>? AttributionUpdated;

    /// <summary>Raised with the condition, except for friends who had completed it when the list was first fetched.</summary>
    public event Action<ReferralAttribution, string>? RefereeConditionCompleted;

    /// <summary>The latest change comes first.</summary>
    public IReadOnlyList<ReferralAttribution> RefereeAttributions => m_refereeAttributions;

    public static int DebugAdditionalInviteCount => Config.Get(DebugAdditionalInviteCountKey, 0, ConfigFlags.Default);

    LocalCache<ReferralAttribution> RefereeCache => field ??= new("referee_attributions");

    public int GetCompletedCount(string? condition)
    {
        if (string.IsNullOrWhiteSpace(condition)) return 0;
        int count = condition == InviteFriendsConfig.Current?.Condition ? DebugAdditionalInviteCount : 0;
        foreach (var referee in m_refereeAttributions)
        {
            if (HasCompleted(referee, condition)) count++;
        }

        return count;
    }

    public void SetDebugAdditionalInviteCount(int count)
    {
        Config.Set(DebugAdditionalInviteCountKey, Math.Max(0, count));
        StateChanged?.Invoke();
    }

    public void AddDebugAdditionalInviteCount(int count) => SetDebugAdditionalInviteCount(count + DebugAdditionalInviteCount);

    public Promise<List<ReferralAttribution>> FetchRefereeUpdatesAsync() =>
        FetchRefereeAttributionsAsync(MaxRefereesFetch, m_refereeAttributions.FirstOrDefault()?.UpdatedAt);

    /// <param name="updatedAfter">Without it the whole list is replaced.</param>
    public async Promise<List<ReferralAttribution>> FetchRefereeAttributionsAsync(int limit, DateTime? updatedAfter = null)
    {
        if (m_isFetchingReferees || !IsConnected) return [.. m_refereeAttributions];
        m_isFetchingReferees = true;
        int generation = m_cacheGeneration;
        try
        {
            var cursor = updatedAfter ?? DateTime.MinValue;
            var answer = await BackendService.Instance.GetRefereeAttributionsAsync(Math.Clamp(limit, 1, MaxRefereesFetch), cursor)
                .ToPromise();
            if (generation != m_cacheGeneration) return [.. m_refereeAttributions];
            if (answer != null)
                Announce(ApplyRefereeAttributions(answer.Attributions ?? [], isFullReload: cursor == DateTime.MinValue));
            else LogNullResponseOnce(ref m_loggedNullRefereesResponse, "GetRefereeAttributions");
            return [.. m_refereeAttributions];
        }
        finally
        {
            if (generation == m_cacheGeneration) m_isFetchingReferees = false;
        }
    }

    static bool HasCompleted(ReferralAttribution referee, string? condition) =>
        !string.IsNullOrWhiteSpace(condition) && referee.Progressions?.GetValueOrDefault(condition) >= 1;

    void LoadReferees()
    {
        m_refereeAttributions.AddRange(RefereeCache.GetAll());
        SortRefereeAttributions();
    }

    void ClearReferees()
    {
        m_refereeAttributions.Clear();
        RefereeCache.Clear();
    }

    void SortRefereeAttributions() => m_refereeAttributions.Sort(static (a, b) => b.UpdatedAt.CompareTo(a.UpdatedAt));

    void OnReferralAttributionUpdated(ReferralAttribution? referee)
    {
        if (string.IsNullOrWhiteSpace(referee?.Id)) return;
        var completed = ApplyRefereeAttributions([referee], isFullReload: false);
        AttributionUpdated?.Invoke(referee);
        Announce(completed);
    }

    /// <returns>Those who have newly completed the condition.</returns>
    List<ReferralAttribution> ApplyRefereeAttributions(List<ReferralAttribution> arrived, bool isFullReload)
    {
        string? condition = InviteFriendsConfig.Current?.Condition;
        List<ReferralAttribution> known = isFullReload ? [.. m_refereeAttributions] : m_refereeAttributions, completed = [];
        if (isFullReload) ClearReferees();
        foreach (var referee in arrived.Where(static each => !string.IsNullOrWhiteSpace(each?.Id)))
        {
            var previous = known.Find(each => each.Id == referee.Id);
            m_refereeAttributions.RemoveAll(each => each.Id == referee.Id);
            m_refereeAttributions.Add(referee);
            RefereeCache.CreateOrUpdate(referee.Id, referee);
            if (HasCompleted(referee, condition) && (previous != null ? !HasCompleted(previous, condition) : !isFullReload))
                completed.Add(referee);
        }

        SortRefereeAttributions();
        return completed;
    }

    void Announce(List<ReferralAttribution> completed)
    {
        foreach (var referee in completed)
        {
            try { RefereeConditionCompleted?.Invoke(referee, InviteFriendsConfig.Current?.Condition ?? ""); }
            catch (Exception exception) { Log.Exception(exception); }
        }

        StateChanged?.Invoke();
    }
}
