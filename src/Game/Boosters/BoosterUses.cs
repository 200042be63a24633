using Core.Gameplay;
using DorvoBrumo.Ads;

namespace Core.Boosters;

/// <summary>Counts for analytics what was done with each booster in an attempt, and tells everybody of each use.</summary>
sealed class BoosterUses
{
    /// <summary>In the order of the counters in analytics.</summary>
    static readonly string[] s_countedIds = ["infinitemoves", "bigball", "barrage", "fairydust", "piercing"];

    readonly int[] m_activated = new int[s_countedIds.Length];
    readonly int[] m_used = new int[s_countedIds.Length];
    readonly int[] m_usedUnlimited = new int[s_countedIds.Length];

    public int ActivatedCount(int index) => m_activated[index];

    public int UsedCount(int index) => m_used[index];

    public int UsedUnlimitedCount(int index) => m_usedUnlimited[index];

    public void Reset()
    {
        Array.Clear(m_activated);
        Array.Clear(m_used);
        Array.Clear(m_usedUnlimited);
    }

    public void CountActivation(Booster booster) => Bump(m_activated, booster);

    public void CountUse(Booster booster)
    {
        Bump(m_used, booster);
        Announce(booster, isUnlimited: false);
    }

    /// <summary>Within unlimited time.</summary>
    public void CountUnlimitedUse(Booster booster)
    {
        Bump(m_usedUnlimited, booster);
        Announce(booster, isUnlimited: true);
    }

    /// <summary>Passes over a booster that analytics doesn't know.</summary>
    static void Bump(int[] counts, Booster booster)
    {
        int index = Array.IndexOf(s_countedIds, booster.Id);
        if (index >= 0) counts[index]++;
    }

    static void Announce(Booster booster, bool isUnlimited)
    {
        AppLovinMaxService.TrackGameEvent("use_prop", "prop", booster.Id);
        LevelListeners.Tell(listener => listener.OnBoosterUsed(isUnlimited));
    }
}
