using System.Numerics;
using Engine.Animation;
using Engine.Drawing;
using Engine.UI;

namespace Core.UI;

/// <summary>The root of a template that flies from a popup into a counter: its parts, timing and steps.</summary>
public abstract class IconFlightSettings : Component
{
    TweenHandle m_scaleHandle, m_xHandle, m_yHandle;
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
        Badge.Rect.Size = Vector2.Abs(ToOwnSpace(from, area.Max) - ToOwnSpace(from, area.Min));
        Badge.Owner.LocalScale = new Vector3(StartScale);
        Mover!.Owner.LocalPosition = new Vector3(ToOwnSpace(from, Vector2.Zero), 0);
    }

    /// <summary>Converts through screen space, since the two canvases may have different cameras.</summary>
    public Vector2 ToOwnSpace(Rect other, Vector2 point)
    {
        Rect.Of(Owner)!.TryFromScreen(other.ToScreen(point), out var own);
        return own;
    }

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
    public void MoveTo(Vector2 end, Vector2 bow)
    {
        m_xHandle = TweenAxis(0, end.X, bow.X, MoveEaseX);
        m_yHandle = TweenAxis(1, end.Y, bow.Y, MoveEaseY);
    }

    /// <summary>Hides the badge, stops the trail and plays the impact.</summary>
    public void Land(Vector2 end, string logTag)
    {
        Mover!.Owner.LocalPosition = new Vector3(end, 0);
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
        m_xHandle.Kill();
        m_yHandle.Kill();
        foreach (var system in Systems) system.Stop(clear: true);
        Owner.SetActive(false);
    }

    TweenHandle TweenAxis(int axis, float to, float bow, JTEase ease)
    {
        var mover = Mover!.Owner;
        var context = new ContextParams(mover);
        context.SetRawData(new Leg(axis, mover.LocalPosition[axis], to, bow));
        return TweenUtility.AnimateValue(Vector4.Zero, Vector4.One, Duration, ease, context, static (in c, in _, _, progress) =>
        {
            var (moved, leg) = ((SceneObject)c.Context1!, c.GetRawData<Leg>());
            moved.LocalPosition = moved.LocalPosition.WithElement(leg.Axis, leg.At(progress.X));
        }).BindLifetime(mover);
    }

    readonly record struct Leg(int Axis, float From, float To, float Bow)
    {
        public float At(float progress)
        {
            float within = Math.Clamp(progress, 0, 1);
            return From + (To - From) * progress + Bow * 4 * within * (1 - within);
        }
    }
}
