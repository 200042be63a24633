using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Foundation.Audio;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>The settings of an arena's water. Lengths are in world units.</summary>
public sealed partial class WaterSurface
{
    [Authored] float m_surfaceHeight = 2.6f;

    /// <summary>Across, centred on x = 0, and in depth from <see cref="m_nearZ"/> on.</summary>
    [Authored] Vector2 m_size = new(120, 102);

    [Authored] float m_nearZ = -60;

    /// <summary>Columns of the grid, and rows of its near band.</summary>
    [Authored] Vector2 m_resolution = new(48, 48);

    /// <summary>Depth of the evenly divided near band; 0 for the whole depth. Rows behind it grow.</summary>
    [Authored] float m_detailDepth;

    [Authored] float m_farRowGrowth = 1.3f;
    [Authored] bool m_pushBackdropBehind = true;
    [Authored] float m_backdropMargin = 10;

    /// <summary>Floaters are removed at this depth, or this share of the view's height below its lower edge.</summary>
    [Authored] float m_volumeDepth = 16, m_offscreenMargin = 0.05f;

    [Authored] float m_killDepth = 14;

    /// <summary>How far above the surface falling bodies are noticed.</summary>
    [Authored] float m_splashLead = 1;

    /// <summary>The share of a fresh floater that lies under water.</summary>
    [Authored] float m_floatSubmersion = 0.5f;

    /// <summary>Seconds of full buoyancy, and then until only <see cref="m_settledBuoyancy"/> is left.</summary>
    [Authored] float m_floatTime, m_waterlogTime = 1.5f;

    /// <summary>As a share of the weight: below 1 a body sinks.</summary>
    [Authored] float m_settledBuoyancy = 0.55f;

    /// <summary>Down to this depth the entry drag holds, below it the main one.</summary>
    [Authored] float m_entryDepth = 1;

    [Authored] float m_entryLinearDrag = 4.5f, m_mainLinearDrag = 4.5f;

    /// <summary>The depth over which drag sets in.</summary>
    [Authored] float m_contactRamp = 0.15f;

    /// <summary>The shares of downward and of sideways speed that hitting the surface takes.</summary>
    [Authored] float m_entrySlam = 0.5f, m_entrySlamHorizontal = 0.25f;

    [Authored] float m_angularDrag = 3, m_obstacleAngularDrag = 8;
    [Authored] float m_pieceDragMultiplier = 1.5f;

    /// <summary>Seconds after which a ball or toy counts as sunk; 0 for never.</summary>
    [Authored] float m_maxFloatTime = 30;

    [Authored] bool m_breakOnImpact, m_explodersDetonate;

    /// <summary>How much of a fresh floater's buoyancy toys get, from 0 to 1.</summary>
    [Authored] float m_obstacleBob;

    /// <summary>Opacity over <see cref="m_sinkFadeDuration"/> seconds since entry.</summary>
    [Authored] Curve m_sinkFade = new(new CurveKey(0, 1), new CurveKey(0.25f, 1), new CurveKey(1, 0));

    [Authored] float m_sinkFadeDuration = 3;
    [Authored] float m_bobRippleInterval = 0.5f;

    /// <summary>The default splash: for ripples, and for bodies without one of their own.</summary>
    [Authored] WaterSplash? m_splashPrefab;

    /// <summary>Ripples and the splashes of pieces don't make a pool larger than this.</summary>
    [Authored] int m_splashPoolSize = 16;

    /// <summary>Seconds that a splash starts ahead of the contact.</summary>
    [Authored] float m_splashLeadTime = 0.03f;

    /// <summary>
    /// A body tilted by at most this many degrees lands flat; its splash is delayed until its centre goes under.
    /// </summary>
    [Authored] float m_flatLandingAngle = 15;

    [Authored] float m_flatSplashMaxDelay = 0.5f;

    /// <summary>The speeds of the weakest and the strongest splash.</summary>
    [Authored] float m_splashMinSpeed = 3, m_splashMaxSpeed = 22;

    [Authored] float m_pieceSplashScale = 0.35f, m_pieceSplashInterval = 0.12f;
    [Authored] Feedback? m_splashFeedback, m_plipFeedback, m_heavySplashFeedback;
    [Authored] float m_heavySplashStrength = 0.55f;
    [Authored] float m_hapticMinIntensity = 0.6f;
    [Authored] List<SplashSfxTier> m_splashSfxByLength = [];

    /// <summary>For the rings round poles, and round hulls unless they have their own.</summary>
    [Authored] Material? m_floatRingMaterial;

    [Authored] Material? m_hullRingMaterial, m_wakeMaterial;
    [Authored] float m_floatRingWidth = 0.9f, m_hullRingWidth = 0.6f;
    [Authored] float m_floatRingHeightOffset = 0.02f;
    [Authored] float m_hullRingFadeTime = 0.25f;
    [Authored] bool m_boatWakes = true;

    /// <summary>A wake's width as a share of the hull's, and its head as a share of the way from the middle to the bow.</summary>
    [Authored] float m_wakeWidthScale = 0.9f, m_wakeBowOffset = 1;

    [Authored] float m_wakeSpread = 2, m_wakeSpreadLength = 4;
    [Authored] float m_wakeLifetime = 1.6f, m_wakeSpacing = 0.3f, m_wakeTailFeather = 2.5f;
    [Authored] bool m_hideTablePoles;

    /// <summary>How far under the surface poles must reach.</summary>
    [Authored] float m_poleSubmersion = 0.5f;

    /// <summary>The splash sound for bodies of at least a given length, in cells.</summary>
    public sealed class SplashSfxTier
    {
        [Authored] public int MinLength { get; set; }

        [Authored] public SfxAsset? Sfx { get; set; }
    }
}
