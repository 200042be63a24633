using Engine.Content;
using Engine.Maths;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>How the stages of a level come and go, and how the chains between them hang. Times are in seconds.</summary>
public sealed class MultiStageSettings : DataAsset
{
    static MultiStageSettings? s_current;
    static MultiStageSettings? s_boat;
    static bool s_missesBoat;

    public static MultiStageSettings Current
    {
        get
        {
            if (s_current != null) return s_current;
            s_current = Assets.Find<MultiStageSettings>("MultiStageSettings");
            if (s_current != null) return s_current;
            Log.Warning("[MultiStageSettings] content/MultiStageSettings is missing — using the code defaults.");
            return s_current = new MultiStageSettings();
        }
    }

    /// <summary>For levels on the water.</summary>
    public static MultiStageSettings Boat
    {
        get
        {
            if (s_boat != null) return s_boat;
            s_boat = Assets.Find<MultiStageSettings>("MultiStageSettings_Boat");
            if (s_boat != null) return s_boat;
            if (!s_missesBoat)
            {
                Log.Warning("[MultiStageSettings] content/MultiStageSettings_Boat is missing — "
                    + "boat levels use MultiStageSettings.");
            }

            s_missesBoat = true;
            return Current;
        }
    }

    /// <summary>Pause between the last toy's fall and the train's start.</summary>
    [Authored] public float ClearHold { get; private set; } = 0.6f;

    [Authored] public float ExitDuration { get; private set; } = 0.55f;

    /// <summary>Time that a stage takes to drive in if it isn't chained to the one before.</summary>
    [Authored] public float EnterDuration { get; private set; } = 0.65f;

    /// <summary>How much later such a stage starts.</summary>
    [Authored] public float EnterDelay { get; private set; } = 0.15f;

    [Authored] public Curve ExitEase { get; private set; } = Curve.EaseInOut(0, 0, 1, 1);

    [Authored] public Curve EnterEase { get; private set; } = Curve.EaseInOut(0, 0, 1, 1);

    /// <summary>One stage leaves and the next one comes in.</summary>
    [Authored] public Feedback? MoveFeedback { get; private set; }

    /// <summary>How far beyond the screen's edge a leaving stage goes, as a share of the screen's width.</summary>
    [Authored] public float OffscreenMargin { get; private set; } = 0.08f;

    /// <summary>From the train's halt until the player may shoot.</summary>
    [Authored] public float SettleDelay { get; private set; } = 0.15f;

    /// <summary>Show all stages before the first shot.</summary>
    [Authored] public bool PreviewEnabled { get; private set; } = true;

    [Authored] public bool PreviewFirstAttemptOnly { get; private set; }

    /// <summary>How long the preview's first stage is shown.</summary>
    [Authored] public float PreviewFirstHold { get; private set; } = 0.6f;

    /// <summary>How long each other stage is shown.</summary>
    [Authored] public float PreviewDelay { get; private set; }

    /// <summary>Time that the preview takes from one stage to the next.</summary>
    [Authored] public float PreviewTween { get; private set; } = 0.3f;

    /// <summary>Pass all stages in one go.</summary>
    [Authored] public bool PreviewSingleTween { get; private set; }

    [Authored] public Curve PreviewEaseOut { get; private set; } = new(new CurveKey(0, 0, 2), new CurveKey(1, 1));

    [Authored] public int ChainLinks { get; private set; } = 11;

    /// <summary>How far above the ground the middle of a resting chain hangs.</summary>
    [Authored] public float ChainGroundClearance { get; private set; } = 0.15f;

    /// <summary>The vehicles' distance at rest in lengths of the chain; 0 derives it from how deep the chain may hang.</summary>
    [Authored] public float ChainRestSpan { get; private set; }

    /// <summary>The share of its length at which a chain counts as taut.</summary>
    [Authored] public float ChainTautness { get; private set; } = 0.998f;

    /// <summary>The share of speed that a chain loses in a second, roughly.</summary>
    [Authored] public float ChainDrag { get; private set; } = 1.5f;

    /// <summary>Solver iterations: more make a chain stretch less.</summary>
    [Authored] public int ChainIterations { get; private set; } = 40;

    /// <summary>How far the pieces of a boat's rope reach into each other, as a share of one.</summary>
    [Authored] public float RopeSegmentOverlap { get; private set; } = 0.13f;

    /// <summary>How deep below a boat's table the water stands.</summary>
    [Authored] public float BoatWaterlineBelowTop { get; private set; } = 0.9f;

    /// <summary>How deep wagons stand in the sand.</summary>
    [Authored] public float WagonSandDip { get; private set; } = 0.15f;

    [Authored] public bool WakeBowEnabled { get; private set; } = true;

    [Authored] public bool WakeSternEnabled { get; private set; } = true;

    [Authored] public WakeEnd WakeBowEnd { get; private set; } = WakeEnd.Leading;

    [Authored] public WakeFacing WakeBowFacing { get; private set; } = WakeFacing.Travel;

    [Authored] public float WakeBowOffset { get; private set; } = 0.15f;

    [Authored] public WakeEnd WakeSternEnd { get; private set; } = WakeEnd.Trailing;

    [Authored] public WakeFacing WakeSternFacing { get; private set; } = WakeFacing.Travel;

    [Authored] public float WakeSternOffset { get; private set; } = 0.05f;
}
