using Core.Gameplay;

namespace Core.UI;

/// <summary>Introduces each new kind of toy once, and at most one on a level: the newest that the level holds.</summary>
public sealed class ObstacleTutorialController : Component
{
    /// <summary>The subject follows that has been introduced.</summary>
    public const string SeenKeyPrefix = "obstacle_tutorial_seen_";

    const string ShowedLevelsKey = "obstacle_tutorials_showed";

    [Authored] ObstacleTutorialConfig? m_config;

    /// <summary>Seconds in which the player sees the level first.</summary>
    [Authored] float m_delay = 0.6f;

    ObstacleTutorialConfig.Entry[]? m_byLevelDesc;

    public static ObstacleTutorialController? Instance { get; private set; }

    /// <summary>Nothing is introduced or marked as seen in this run: for trying out levels.</summary>
    public static bool IsMuted { get; set; }

    static string ShowedLevels => Config.Get(ShowedLevelsKey, "") ?? "";

    public override void OnCreate() => Instance = this;

    public override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
    }

    public static void ResetAllSeen()
    {
        var subjects = Enum.GetNames<TutorialSubject>().Concat(ToyKind.All.Select(static kind => kind.Name));
        foreach (string subject in subjects) Config.Set(SeenKeyPrefix + subject, false, ConfigFlags.Synced);
        SaveShowedLevels("");
    }

    /// <summary>Completes when the popup is gone, or at once if the level gets none.</summary>
    public async Promise MaybeShowForLevel(int levelNumber, Level? level)
    {
        var hub = UIController.Instance;
        if (IsMuted || level == null || hub == null) return;
        var entry = Choose(levelNumber, TutorialSubjects.PresentIn(level));
        if (entry == null) return;
        await Promise.Wait(m_delay);
        var popup = this != null && !HasBeenLeft(level) ? hub.IntroductionUI.Get<IntroductionPopup>() : null;
        if (popup == null) return;

        Config.Set(SeenKeyPrefix + entry.Subject, true, ConfigFlags.Synced);
        SaveShowedLevels(ShowedLevels.Length > 0 ? $"{ShowedLevels},{levelNumber}" : $"{levelNumber}");
        await popup.Show(entry.Icon, entry.TitleKey, entry.BodyKey, entry.Effect);
    }

    static bool HasBeenLeft(Level level) =>
        level == null || (LevelController.Instance != null && LevelController.SessionId == null);

    static bool HasShowedOn(int level) =>
        ShowedLevels.Split(',').Any(part => int.TryParse(part, out int shown) && shown == level);

    static void SaveShowedLevels(string levels) => Config.Set(ShowedLevelsKey, levels, ConfigFlags.Synced);

    ObstacleTutorialConfig.Entry? Choose(int level, HashSet<string> present)
    {
        if (m_config == null || HasShowedOn(level)) return null;
        m_byLevelDesc ??= [.. m_config.Entries.OrderByDescending(static entry => entry.Level)];
        return Array.Find(m_byLevelDesc, entry =>
            entry.MayShowOn(level) && present.Contains(entry.Subject) && !Config.Get(SeenKeyPrefix + entry.Subject, false));
    }
}

/// <summary>Finds what a built level holds that could be introduced.</summary>
public static class TutorialSubjects
{
    public static HashSet<string> PresentIn(Level level)
    {
        var toys = level.Owner.GetAllBelow<Obstacle>(includeInactive: true);
        var present = toys.Select(static toy => toy.Kind).OfType<ToyKind>().Select(static kind => kind.Name).ToHashSet();
        foreach (var table in level.Owner.GetAllBelow<Table>(includeInactive: true))
        {
            Add(TutorialSubject.TableRotating, table.IsRotating);
            Add(TutorialSubject.TableMovingHorizontal, table.MovesHorizontally);
            Add(TutorialSubject.TableMovingVertical, table.MovesVertically);
        }

        Add(TutorialSubject.Propeller, Holds<Blocker>(level.Owner));
        Add(TutorialSubject.Hammer, Holds<Hammer>(level.Owner));
        Add(TutorialSubject.Rope, Holds<TwoEndRope>(level.Owner));
        Add(TutorialSubject.WreckingBall, Holds<WreckingBall>(level.Owner));
        Add(TutorialSubject.MultiStage, level.IsMultiStage);
        return present;

        void Add(TutorialSubject subject, bool isPresent)
        {
            if (isPresent) present.Add($"{subject}");
        }
    }

    static bool Holds<T>(SceneObject root) where T : Component => root.GetBelow<T>(includeInactive: true) != null;
}
