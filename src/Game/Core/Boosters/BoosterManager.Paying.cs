using Core.Economy;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DorvoChoiceOffer;
using DorvoBrumo.Ads;

namespace Core.Boosters;

/// <summary>What the player owns and spends, and what is counted of it in an attempt.</summary>
public sealed partial class BoosterManager
{
    /// <summary>In the order of the counters in analytics.</summary>
    static readonly string[] s_countedIds = ["infinitemoves", "bigball", "barrage", "fairydust", "piercing"];

    readonly HashSet<string> m_freeUsedIds = [];
    readonly int[] m_activatedCounts = new int[s_countedIds.Length];
    readonly int[] m_usedCounts = new int[s_countedIds.Length];
    readonly int[] m_usedUnlimitedCounts = new int[s_countedIds.Length];

    public static int OwnedCount(Booster? booster) =>
        booster != null ? int.CreateSaturating(EconomyService.Instance.GetBalance(booster.ResourceType)) : 0;

    /// <param name="transaction">Null for a grant from the options panel.</param>
    public static void Grant(Booster? booster, int amount, EconomyTransaction? transaction)
    {
        if (amount < 1 || booster == null) return;
        transaction ??= EconomyTransaction.For("admin_panel", PaymentMethod.Admin).WithGameGuid(null);
        var type = booster.ResourceType;
        EconomyService.Instance.Grant(type, amount, transaction.WithSourceId(ResourceNames.Of(type)));
    }

    public static void Add(Booster? booster, int amount) => Grant(booster, amount, null);

    public int Count(Booster? booster) => OwnedCount(booster);

    /// <summary>Once in each attempt at the level that unlocks it.</summary>
    public bool IsFree(Booster? booster) =>
        booster != null && !booster.IsPreLevel && booster.UnlockLevel >= 1 && booster.UnlockLevel == PlayerLevel
        && !m_freeUsedIds.Contains(booster.Id);

    public bool HasUse(Booster? booster) => IsFree(booster) || Count(booster) > 0;

    public void ResetFreeUses()
    {
        m_freeUsedIds.Clear();
        Changed?.Invoke();
    }

    public int ActivatedCount(int index) => m_activatedCounts[index];

    public int UsedCount(int index) => m_usedCounts[index];

    public int UsedUnlimitedCount(int index) => m_usedUnlimitedCounts[index];

    public void ResetAnalyticsCounters()
    {
        Array.Clear(m_activatedCounts);
        Array.Clear(m_usedCounts);
        Array.Clear(m_usedUnlimitedCounts);
    }

    /// <returns>False for a booster that analytics doesn't know.</returns>
    static bool BumpCounter(int[] counts, Booster booster)
    {
        int index = Array.IndexOf(s_countedIds, booster.Id);
        if (index >= 0) counts[index]++;
        return index >= 0;
    }

    static void AnnounceUse(Booster booster)
    {
        AppLovinMaxService.TrackGameEvent("use_prop", "prop", booster.Id);
        DailyTaskService.Instance.AddCounter("booster_used", 1, AnnouncementSource.ProgressInstant);
    }

    void CountUse(Booster booster)
    {
        if (BumpCounter(m_usedCounts, booster)) DorvoChoiceOfferService.Instance.OnBoosterUsed();
        AnnounceUse(booster);
    }

    bool SpendOne(Booster booster)
    {
        if (IsFree(booster))
        {
            m_freeUsedIds.Add(booster.Id);
            Changed?.Invoke();
            return true;
        }

        var type = booster.ResourceType;
        var transaction = EconomyTransaction.For("gameplay", PaymentMethod.Free).WithSourceId(ResourceNames.Of(type));
        return EconomyService.Instance.TrySpend(type, 1, transaction).Success;
    }
}
