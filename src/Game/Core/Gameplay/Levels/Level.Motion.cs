using Engine.Loop;

namespace Core.Gameplay;

/// <summary>What stands still while stages are shown or changed. Everything that moves by itself asks here first.</summary>
public sealed partial class Level
{
    static Level() => FreshStart.Add(ReleaseMotion);

    /// <summary>All but the fixed entities stand still.</summary>
    public static bool MotionHeld { get; set; }

    /// <summary>The stage that waits for its turn.</summary>
    public static SceneObject? HeldStage { get; set; }

    /// <summary>The later stages that are already on the screen, as in wide windows.</summary>
    public static List<SceneObject> LaterStages { get; } = [];

    public static bool IsHeld(SceneObject node)
    {
        if ((MotionHeld && !IsFixed(node)) || (HeldStage != null && IsIn(node, HeldStage))) return true;
        foreach (var stage in LaterStages)
        {
            if (IsIn(node, stage)) return true;
        }

        return false;
    }

    public static void ReleaseMotion()
    {
        MotionHeld = false;
        HeldStage = null;
        LaterStages.Clear();
    }
}
