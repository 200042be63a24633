using System.Numerics;
using Engine.Animation;
using Engine.Drawing;
using Engine.UI;

namespace Core.UI;

/// <summary>The root of a template that flies from a popup into a counter: its parts, timing and steps.</summary>
public abstract class IconFlightSettings : Component
{
    TweenHandle m_scaleHandle, m_moveHandle;
    int m_authoredSortingOrder;

    [Authored] public Image? Badge { get; set; }

    /// <summary>What moves; the badge and the particles lie in it.</summary>
    [Authored] public Rect? Mover { get; set; }

    [Authored] public Canvas? Canvas { get; set; }

    [Authored] public int SortingOrderAboveSource { get; set; } = 1;

    /// <summary>Starts over whenever the badge is shown.</summary>
    [Authored] public Animator? Animator { get; set; }

    /// <summary>Seconds between the start of the trail and that of the movement.</summary>
    [Authored] public float StartDelay { get; set; }

    /// <summary>0 switches the flight off.</summary>
    [Authored] public float Duration { get; set; }

    /// <summary>Different eases on the two axes bend the path.</summary>
    [Authored] public EaseSelector MoveEaseX { get; set; } = JTEase.InOutCubic;

    [Authored] public EaseSelector MoveEaseY { get; set; } = JTEase.InOutCubic;

    [Authored] public float StartScale { get; set; } = 1;

    [Authored] public float EndScale { get; set; }

    [Authored] public float TargetPunchScale { get; set; } = 1.25f;

    /// <summary>Seconds for the punch, growing and shrinking together.</summary>
    [Authored] public float TargetPunchDuration { get; set; } = 0.2f;

    [Authored] public EaseSelector TargetPunchEase { get; set; } = JTEase.OutQuad;

    /// <summary>The trail.</summary>
    [Authored] public List<ParticleSystem> TakeoffVfx { get; set; } = [];

    [Authored] public List<ParticleSystem> ImpactVfx { get; set; } = [];

    /// <summary>Pulls what is left of the trail into the counter after the landing.</summary>
    [Authored] public ParticleAttractor? TrailAttractor { get; set; }

    /// <summary>The longest wait for the particles to die after the landing.</summary>
    [Authored] public float VfxTailTimeout { get; set; } = 3;

    public virtual bool HasLiveParticles => Systems.Any(IsAlive);

    protected virtual IEnumerable<ParticleSystem> Systems => TakeoffVfx.Concat(ImpactVfx);

    public static bool IsAlive(ParticleSystem? system) => system != null && system.Owner.IsActive && system.IsAlive();

    public static void Restart(ParticleSystem system)
    {
        system.Clear();
        system.Play();
    }

    /// <summary>Call once on a new instance.</summary>
    public void Prepare()
    {
        m_authoredSortingOrder = Canvas != null ? Canvas.Order : 0;
        Mover!.Pivot = Mover.AnchorMin = Mover.AnchorMax = new Vector2(0.5f);
        Badge!.CatchesTouches = false;
        Owner.SetActive(false);
    }

    /// <summary>Lays the still hidden badge exactly over the source, on whatever canvas that is.</summary>
    public void PlaceOver(Image source)
    {
        if (Canvas != null)
            Canvas.Order = source.Canvas != null ? source.Canvas.Root.Order + SortingOrderAboveSource : m_authoredSortingOrder;
        Badge!.Owner.SetActive(false);
        Owner.SetActive(true);
        var (from, area) = (source.Rect, source.Rect.Area);
        Badge.Rect.Size = Vector2.Abs((Place(area.Max) - Place(area.Min)).AsVector2());
        Badge.Owner.LocalScale = new Vector3(StartScale);
        Mover!.Owner.LocalPosition = PlaceOf(from);

        Vector3 Place(Vector2 corner) => CanvasSpace.PositionIn(Owner, from.Owner, from.Owner.ToWorld(new Vector3(corner, 0)));
    }

    /// <summary>In the space in which the badge moves.</summary>
    public Vector3 PlaceOf(Rect other) => CanvasSpace.PositionIn(Owner, other.Owner);

    public void ShowBadge()
    {
        Badge!.Owner.SetActive(true);
        if (Animator == null || !Animator.IsActiveAndEnabled) return;
        Animator.Rebind();
        Animator.Advance(0);
    }

    public void StartTrail()
    {
        if (TrailAttractor != null) TrailAttractor.Enabled = false;
        TakeoffVfx.ForEach(Restart);
    }

    public void ScaleTo(float scale, float seconds, JTEase ease)
    {
        m_scaleHandle.Kill();
        m_scaleHandle = Badge!.Owner.JTScale(new Vector3(scale), seconds, ease);
    }

    /// <param name="bow">How far each axis leaves the straight path in the middle of its eased progress.</param>
    public void MoveTo(Rect target, Vector2 bow)
    {
        var mover = Mover!.Owner;
        var path = PathGenerator.GenerateAxisPath(mover.LocalPosition, PlaceOf(target), bow, MoveEaseX, MoveEaseY);
        m_moveHandle = mover.FlyAlong(path, target.Owner, Duration, JTEase.Linear);
    }

    /// <summary>Hides the badge, stops the trail and plays the impact.</summary>
    public void Land(Rect? target, string logTag)
    {
        if (target != null) Mover!.Owner.LocalPosition = PlaceOf(target);
        Badge!.Owner.SetActive(false);
        foreach (var trail in TakeoffVfx) trail.Stop(clear: TrailAttractor == null);
        if (TrailAttractor != null) TrailAttractor.Enabled = true;
        foreach (var impact in ImpactVfx)
        {
            if (!TakeoffVfx.Contains(impact)) Restart(impact);
            else
            {
                Log.Warning(
                    $"{logTag} '{impact.Owner.Name}' is in BOTH Takeoff Vfx and Impact Vfx on {Owner.Name} — skipping it as an "
                    + "impact. Put the landing burst in Impact Vfx, not the trail.", this);
            }
        }
    }

    public virtual void Hide()
    {
        m_scaleHandle.Kill();
        m_moveHandle.Kill();
        foreach (var system in Systems) system.Stop(clear: true);
        Owner.SetActive(false);
    }
}
