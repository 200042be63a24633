using Core.Boosters;
using Core.UI;
using Engine.Animation;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>
/// The player's hand: keeps a ball in the cannon, turns a touch into an aim and its end into a shot. Each concern has a file
/// of its own.
/// </summary>
public sealed partial class BallController : Component
{
    /// <summary>The cannon's trigger for its recoil.</summary>
    public static readonly int Fire = Animator.HashOf("Fire");

    /// <summary>Timer value while no ball is being loaded.</summary>
    const float NotLoading = -1;

    /// <summary>Seconds after <see cref="ResetEverything"/>, so that the tap that opened the level shoots nothing.</summary>
    const float ResetPause = 0.25f;

    /// <summary>Seconds without shooting after the free shots have ended: the player's finger may still be down.</summary>
    [Authored] float m_postInfiniteLockout = 0.5f;

    /// <summary>The level allows shooting.</summary>
    bool m_enabled;

    float m_idleTimer = NotLoading;
    float m_aimHoldTimer;

    static BallController() => FreshStart.Add(static () => (Instance, InputBlocked) = (null, false));

    /// <summary>The cannon of the open gameplay scene.</summary>
    public static BallController? Instance { get; private set; }

    /// <summary>Something above the level takes all input.</summary>
    public static bool InputBlocked { get; set; }

    public bool CanShoot =>
        m_enabled && m_idleTimer <= 0 && !InfiniteLockoutActive && !CannonSwapActive
        && !SequenceBoosterRunning && !CannonSwapPending
        && m_aimHoldTimer <= 0 && HasReadyBall;

    public bool SequenceBoosterRunning => BoosterManager.Instance != null && BoosterManager.Instance.SequenceRunning;

    public bool SequenceBoosterArmed => BoosterManager.Instance != null && BoosterManager.Instance.SequenceArmed;

    public bool InfiniteLockoutActive
    {
        get
        {
            var level = LevelController.Instance;
            return m_enabled && level != null && !level.InfiniteMovesActive && level.InfiniteMovesEndTime > 0
                && Time.Now < level.InfiniteMovesEndTime + m_postInfiniteLockout;
        }
    }

    public override void OnCreate()
    {
        Instance = this;
        m_aimMask = ~Layers.Mask("Ball", "Ground", "BrokenPieces");
        m_platformMask = Layers.Mask("LevelPlatform");
        FindVariants();
    }

    public override void OnEnable() => ReadTuning();

    public override void OnUpdate()
    {
        if (!m_enabled) return;
        if (m_idleTimer > 0)
        {
            CancelAim();
            WaitForBall();
            return;
        }

        SyncLoadedBallVisibility();
        KeepBallInMuzzle();
        if (AimIsBlocked()) CancelAim();
        else if (m_aiming) FollowPointer();
        else LookForPointer();
    }

    /// <summary>Called by the level: the player may shoot, or not.</summary>
    public void SetEnabled(bool enabled)
    {
        CancelAim();
        m_enabled = enabled;
        m_idleTimer = NotLoading;
        if (!enabled && BoosterManager.Instance != null) BoosterManager.Instance.Disarm();
    }

    /// <summary>The cannon keeps its pose, and shoots nothing, for at least that many seconds.</summary>
    public void HoldAim(float seconds) => m_aimHoldTimer = MathF.Max(m_aimHoldTimer, seconds);

    void WaitForBall()
    {
        m_idleTimer -= Time.Delta;
        if (m_idleTimer <= 0) ResetBall();
    }

    bool AimIsBlocked()
    {
        if (InputBlocked || SequenceBoosterRunning || SequenceBoosterArmed) return true;
        if (InfiniteLockoutActive || CannonSwapActive || CannonSwapPending) return true;
        if (m_aimHoldTimer > 0)
        {
            m_aimHoldTimer -= Time.Delta;
            return true;
        }

        return TutorialController.Instance != null && TutorialController.Instance.IsInputLocked;
    }
}
