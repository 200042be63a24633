using Core.Economy;
using Core.Shop.Data;

namespace Core.Boosters;

/// <summary>What the player takes along into the next level. Static, as the menu has no manager. Nothing is saved.</summary>
static class PreLevelChoice
{
    static readonly List<Selection> s_selected = [];

    /// <summary>The boosters whose unlimited time was running when Play was pressed; valid while latched.</summary>
    static readonly HashSet<GameResourceType> s_unlimitedAtStart = [];

    static bool s_startLatched;

    public static event Action? Changed;

    public static bool Contains(Booster? booster) => IndexOf(booster) >= 0;

    public static bool HasUnlimited(Booster? booster) =>
        booster != null && booster.IsPreLevel && PreLevelUnlimitedApplier.IsActiveForBooster(booster.ResourceType);

    /// <param name="free">As the free use of the level that unlocks it.</param>
    /// <returns>False if the player has none.</returns>
    public static bool Add(Booster booster, bool free)
    {
        if (!free && BoosterManager.OwnedCount(booster) < 1 && !HasUnlimited(booster)) return false;
        s_selected.Add(new Selection(booster, free, ByUnlimited: false));
        return true;
    }

    public static void Remove(Booster booster) => s_selected.RemoveAt(IndexOf(booster));

    public static void AddUnlimited(Booster? booster)
    {
        if (booster == null || !HasUnlimited(booster) || Contains(booster)) return;
        s_selected.Add(new Selection(booster, Free: false, ByUnlimited: true));
        NotifyChanged();
    }

    /// <summary>What the player chose by hand stays.</summary>
    public static void DropExpired(Booster? booster)
    {
        int index = IndexOf(booster);
        if (index < 0 || !s_selected[index].ByUnlimited || HasUnlimited(booster)) return;
        s_selected.RemoveAt(index);
        NotifyChanged();
    }

    public static void Clear()
    {
        ReleaseStartLatch();
        if (s_selected.Count == 0) return;
        s_selected.Clear();
        NotifyChanged();
    }

    public static void LatchStart()
    {
        s_unlimitedAtStart.Clear();
        foreach (var window in PreLevelUnlimitedApplier.WindowTypes)
        {
            if (PreLevelUnlimitedApplier.IsActive(window) && PreLevelUnlimitedApplier.TryGetBooster(window, out var type))
                s_unlimitedAtStart.Add(type);
        }

        s_startLatched = true;
    }

    public static void ReleaseStartLatch()
    {
        s_startLatched = false;
        s_unlimitedAtStart.Clear();
    }

    /// <summary>In the catalogue's order, then in that of choosing. What is unlimited runs without having been chosen.</summary>
    public static List<BoosterManager.PreLevelRun> PlanRuns(Booster[] catalog, int level)
    {
        var runs = new List<BoosterManager.PreLevelRun>(s_selected.Count + 1);
        var chosen = s_selected.Select(static selection => selection.Booster);
        foreach (var booster in catalog.Where(static booster => booster.IsPreLevel).Union(chosen))
        {
            if (booster.IsLockedAt(level)) continue;
            int index = IndexOf(booster);
            var selection = index >= 0 ? s_selected[index] : new Selection(booster, Free: false, ByUnlimited: true);
            bool unlimited = !selection.Free && IsUnlimitedForThisLevel(booster);
            if (unlimited || !selection.ByUnlimited) runs.Add(new(booster, selection.Free, unlimited));
        }

        return runs;
    }

    /// <summary>The level has begun: what was chosen is on its way.</summary>
    public static void Take()
    {
        if (s_selected.Count == 0) return;
        s_selected.Clear();
        Listeners.Notify(Changed);
    }

    public static void NotifyChanged()
    {
        Listeners.Notify(Changed);
        if (BoosterManager.Instance != null) BoosterManager.Instance.NotifyChanged();
    }

    static bool IsUnlimitedForThisLevel(Booster booster) =>
        s_startLatched ? s_unlimitedAtStart.Contains(booster.ResourceType) : HasUnlimited(booster);

    static int IndexOf(Booster? booster)
    {
        for (int i = 0; i < s_selected.Count; i++)
        {
            if (s_selected[i].Booster == booster) return i;
        }

        return -1;
    }

    /// <param name="ByUnlimited">Selected automatically because of unlimited time; dropped when that ends.</param>
    sealed record Selection(Booster Booster, bool Free, bool ByUnlimited);
}
