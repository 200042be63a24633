/*
 * Merges the remote document, the local one and built-in values into one read-only settings
 * object. Resolve is the way in: it validates the remote document, replaces it with null if there
 * is any problem, and calls the private constructor. The constructor picks each scalar by itself
 * but takes a list of ladders whole from one source, which Choose names. GetAdLadder then serves
 * the ad ladders by index, stepping down past empty ones.
 */
using Ladder = System.Collections.Generic.IReadOnlyList<Core.LiveOps.StepOffer.StepOfferStepSnapshot>;

namespace Core.LiveOps.StepOffer;

/// <summary>The remote document over the authored ladders over the built-in values, key by key.</summary>
public sealed partial class StepOfferSettings : LiveOpsSettings
{
    StepOfferSettings(StepOfferBundleDto? remote, StepOfferBundleDto? local)
    {
        // The first layer that has the key wins, and the result is then forced into range. Local
        // values reach this point unvalidated, so the clamps matter for them: a local start hour
        // of 25 runs as 23.
        ContentVersion = Math.Max(0, remote?.ContentVersion ?? local?.ContentVersion ?? 2);
        UnlockLevel = Math.Max(1, remote?.UnlockLevel ?? local?.UnlockLevel ?? 31);
        AutoStart = remote?.AutoStart ?? local?.AutoStart ?? true;
        StartsAtAppOpen = remote?.StartsAtAppOpen ?? local?.StartsAtAppOpen ?? false;
        AdIntroEnabled = remote?.AdIntroEnabled ?? local?.AdIntroEnabled ?? true;
        StartDay = (DayOfWeek)Math.Clamp(remote?.StartDay ?? local?.StartDay ?? (int)DayOfWeek.Monday, 0, 6);
        StartHour = Math.Clamp(remote?.StartHour ?? local?.StartHour ?? 8, 0, 23);
        StartMinute = Math.Clamp(remote?.StartMinute ?? local?.StartMinute ?? 0, 0, 59);
        EndDay = (DayOfWeek)Math.Clamp(remote?.EndDay ?? local?.EndDay ?? (int)DayOfWeek.Friday, 0, 6);
        EndHour = Math.Clamp(remote?.EndHour ?? local?.EndHour ?? 8, 0, 23);
        EndMinute = Math.Clamp(remote?.EndMinute ?? local?.EndMinute ?? 0, 0, 59);

        (Source, var steps) = Choose(remote?.Steps, local?.Steps);
        Steps = steps != null ? BuildLadder(steps) : DefaultClassicLadder();
        (AdLaddersSource, var adLadders) = Choose(remote?.AdLadders, local?.AdLadders);
        // An ad ladder that is null becomes an empty one instead of being dropped, so the indexes
        // of those after it don't shift.
        AdLadders = adLadders?.ConvertAll(BuildLadder) ?? DefaultAdLadders();
    }

    public int UnlockLevel { get; }

    public bool AutoStart { get; }

    public bool StartsAtAppOpen { get; }

    /// <summary>Whether a new ladder of videos opens by itself.</summary>
    public bool AdIntroEnabled { get; }

    public DayOfWeek StartDay { get; }

    public int StartHour { get; }

    public int StartMinute { get; }

    public DayOfWeek EndDay { get; }

    public int EndHour { get; }

    public int EndMinute { get; }

    /// <summary>The classic ladder.</summary>
    public Ladder Steps { get; }

    /// <summary>
    /// Indexed from 0, one less than the version in the remote switch.
    /// </summary>
    public IReadOnlyList<Ladder> AdLadders { get; }

    public LiveOpsConfigSource AdLaddersSource { get; }

    /// <summary>
    /// One problem costs the remote document all of its keys, even the valid ones. The problems
    /// stay on the result in RejectionProblems.
    /// </summary>
    public static StepOfferSettings Resolve(
        StepOfferBundleDto? remote, StepOfferBundleDto? local, Predicate<string>? isKnownProduct)
    {
        List<string> problems = [];
        Validate(remote, problems, warnings: null, isKnownProduct);
        return new StepOfferSettings(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    /// <summary>The ladder at the index, or the nearest lower one that has steps; empty if there is none.</summary>
    public Ladder GetAdLadder(int index, out bool fellBack)
    {
        // With three ladders, index 5 starts the search at 2 and index -1 at 0. With no ladders it
        // starts at -1, so the loop is skipped and the result is empty.
        int found = Math.Min(Math.Max(index, 0), AdLadders.Count - 1);
        while (found >= 0 && AdLadders[found].Count == 0) found--;
        fellBack = found < 0 || found != index;
        return found >= 0 ? AdLadders[found] : [];
    }

    /// <summary>
    /// A remote list wins whenever it is present, even if empty, whereas an empty local list counts
    /// as missing and gives way to the defaults.
    /// </summary>
    static (LiveOpsConfigSource, List<T>?) Choose<T>(List<T>? remote, List<T>? local) =>
        remote != null ? (LiveOpsConfigSource.Remote, remote)
        : local is { Count: > 0 } ? (LiveOpsConfigSource.Asset, local)
        : (LiveOpsConfigSource.Defaults, null);

    static Ladder BuildLadder(List<StepOfferStepDto?>? steps) => steps?.ConvertAll(StepOfferStepSnapshot.From) ?? [];
}
