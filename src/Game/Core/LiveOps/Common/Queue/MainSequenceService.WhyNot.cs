using Core.UI;
using Foundation.Sequences;
using static Core.LiveOps.SequenceExecutionCondition;

namespace Core.LiveOps;

/// <summary>Answers testers who miss a popup.</summary>
public sealed partial class MainSequenceService
{
    /// <summary>All that keeps a flow from opening now, in words.</summary>
    public string WhyNot(MenuFlow flow)
    {
        if (flow.Attached is not { } attached) return "nothing is attached to it yet";
        if (ReferenceEquals(attached, ExecutingSequence)) return "it is running";

        string? refusal = RefusalOf(attached);
        var reasons = FindHindrances(flow.WaitsFor).ToList();
        if (refusal != null) reasons.Insert(0, refusal);
        else if (FindQueued(attached) == null) reasons.Add(WhyNotOffered(flow, attached));
        return reasons.Count > 0 ? string.Join("; ", reasons) : "nothing: it opens next, or after a flow of lower priority";
    }

    static string? RefusalOf(BlockSequence attached)
    {
        try { return attached.FindRefusal(); }
        catch (Exception exception) { return $"its own test fails: {exception.Message}"; }
    }

    /// <summary>What the whole queue or flows with these conditions wait for.</summary>
    IEnumerable<string> FindHindrances(SequenceExecutionCondition conditions)
    {
        if (ExecutingSequence != null) yield return $"{ExecutingSequence.Name} is running";
        if (IsPaused) yield return "the play popup is open";
        foreach (var condition in Enum.GetValues<SequenceExecutionCondition>())
        {
            if (condition != Allowed && CheckSequenceExecutionConditions(conditions & condition) == condition)
                yield return Describe(condition);
        }
    }

    static string Describe(SequenceExecutionCondition condition) => condition switch
    {
        Blocked => "a loading screen, a sign-in or a forced update holds the queue",
        LevelSceneActive => "the level's display is on",
        MainSceneDisabled => "the menu is hidden",
        LeaderboardOpen => "the ranking is open",
        StackNotEmpty => $"{string.Join(", ", UIController.Instance!.BlockingScreens)} is open",
        RewardAnimationPlaying => "coins are flying to their counter",
        TutorialPlaying => "the first levels' tutorial is running",
        GameplayCameraActive => "a level is on the screen",
        _ => $"{condition}",
    };

    /// <summary>Why a flow that is due isn't queued.</summary>
    string WhyNotOffered(MenuFlow flow, ISequence attached)
    {
        if (IsInitialPhase) return "before the first level, flows are offered only at the game's start";
        if (!flow.OfferedAt.Contains(KindOfReturn))
        {
            string moments = flow.OfferedAt.Count > 0 ? string.Join(", ", flow.OfferedAt) : "no moment";
            return $"this return to the menu is a {KindOfReturn}, and its file names {moments}";
        }

        bool isCounted = Phase == MainSequencePhase.Active && !flow.IsNeverHeldBack && attached is not IMenuLoopUncounted;
        return isCounted && IsMenuLoopCapReached
            ? $"the menu has shown {MenuLoopShows} of {MaxMenuLoopShows} flows since the last level"
            : "it wasn't due when it was last offered, and waits for the next return from a level";
    }
}
