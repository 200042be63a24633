/*
 * Lets registered contributors add to one shared reward list when a level is won, each seeing what
 * earlier ones added.
 */
using Engine.Logging;
using Engine.Loop;

namespace Core.Economy;

/// <summary>The registered contributors to a won level's rewards, in registration order.</summary>
public static class LevelEndRewardContributors
{
    static readonly List<ILevelEndRewardContributor> s_contributors = [];

    static LevelEndRewardContributors() => FreshStart.Add(s_contributors.Clear);

    public static void Register(ILevelEndRewardContributor? contributor)
    {
        // Registering the same contributor again is ignored, so it can't pay twice.
        if (contributor != null && !s_contributors.Contains(contributor)) s_contributors.Add(contributor);
    }

    public static void Collect(int completedLevel, List<Reward> into)
    {
        foreach (var contributor in s_contributors)
        {
            // Rewards added before a contributor throws stay in the list.
            try { contributor.Contribute(completedLevel, into); }
            catch (Exception exception) { EngineLog.Exception(exception); }
        }
    }
}
