using Core.Economy;
using Core.Shop.Data;

namespace Core.Boosters;

/// <summary>What the player takes into the next level. Static, as the menu has no manager; nothing is saved.</summary>
public sealed partial class BoosterManager
{
    static readonly List<PreLevelSelection> s_preLevelArmed = [];

    /// <summary>The boosters whose unlimited time was running when Play was pressed; valid while latched.</summary>
    static readonly HashSet<GameResourceType> s_unlimitedAtStart = [];

    static bool s_startLatched;

    public static event Action? PreLevelChanged;

    public static bool IsPreLevelArmed(Booster? booster) => FindPreLevelSelection(booster) >= 0;

    public static bool HasUnlimited(Booster? booster) =>
        booster != null && booster.IsPreLevel && PreLevelUnlimitedApplier.IsActiveForBooster(booster.ResourceType);

    public static DateTime? UnlimitedEndTimeUtc(Booster? booster) =>
        booster != null && booster.IsPreLevel ? PreLevelUnlimitedApplier.EndTimeUtcForBooster(booster.ResourceType) : null;

    /// <param name="free">As the free use of the level that unlocks it.</param>
    public static void SetPreLevelArmed(Booster? booster, bool on, bool free)
    {
        if (booster == null || !booster.IsPreLevel || on == IsPreLevelArmed(booster)) return;
        if (on)
        {
            if (!free && OwnedCount(booster) < 1 && !HasUnlimited(booster)) return;
            s_preLevelArmed.Add(new PreLevelSelection(booster, free, ByUnlimited: false));
            if (Instance != null) BumpCounter(Instance.m_activatedCounts, booster);
        }
        else s_preLevelArmed.RemoveAt(FindPreLevelSelection(booster));

        NotifyPreLevelChanged();
    }

    public static void AutoArmUnlimited(Booster? booster)
    {
        if (booster == null || !HasUnlimited(booster) || IsPreLevelArmed(booster)) return;
        s_preLevelArmed.Add(new PreLevelSelection(booster, Free: false, ByUnlimited: true));
        NotifyPreLevelChanged();
    }

    /// <summary>What the player chose by hand stays.</summary>
    public static void DropExpiredAutoArm(Booster? booster)
    {
        int index = FindPreLevelSelection(booster);
        if (index < 0 || !s_preLevelArmed[index].ByUnlimited || HasUnlimited(booster)) return;
        s_preLevelArmed.RemoveAt(index);
        NotifyPreLevelChanged();
    }

    /// <summary>The popup was closed without playing.</summary>
    public static void ClearPreLevelArmed()
    {
        ReleaseStartLatch();
        if (s_preLevelArmed.Count == 0) return;
        s_preLevelArmed.Clear();
        NotifyPreLevelChanged();
    }

    /// <summary>Play was pressed: unlimited time that runs out while the level loads still covers it.</summary>
    public static void LatchPreLevelStart()
    {
        s_unlimitedAtStart.Clear();
        foreach (var window in PreLevelUnlimitedApplier.WindowTypes)
        {
            if (PreLevelUnlimitedApplier.IsActive(window) && PreLevelUnlimitedApplier.TryGetBooster(window, out var type))
                s_unlimitedAtStart.Add(type);
        }

        s_startLatched = true;
    }

    static void ReleaseStartLatch()
    {
        s_startLatched = false;
        s_unlimitedAtStart.Clear();
    }

    static bool UnlimitedForThisLevel(Booster booster) =>
        s_startLatched ? s_unlimitedAtStart.Contains(booster.ResourceType) : HasUnlimited(booster);

    static int FindPreLevelSelection(Booster? booster)
    {
        for (int i = 0; i < s_preLevelArmed.Count; i++)
        {
            if (s_preLevelArmed[i].Booster == booster) return i;
        }

        return -1;
    }

    static void NotifyPreLevelChanged()
    {
        PreLevelChanged?.Invoke();
        if (Instance != null) Instance.Changed?.Invoke();
    }

    /// <param name="ByUnlimited">Selected automatically because of unlimited time; dropped when that ends.</param>
    sealed record PreLevelSelection(Booster Booster, bool Free, bool ByUnlimited);
}
