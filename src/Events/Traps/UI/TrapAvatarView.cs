using System.Numerics;
using Core.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.Traps;

/// <summary>
/// An entrant on a trap's screen. All share one parent, whose order is their depth, and follow their spots from there.
/// </summary>
public abstract class TrapAvatarView : Component
{
    /// <summary>The player's own hop is to stand out, though all the others follow within half a second.</summary>
    const float HopVolumeOfOthers = 0.4f;

    [Authored] SceneObject m_playerMark = null!;
    [Authored] float m_playerScale = 1.25f;
    [Authored] Feedback? m_hopFeedback;
    float m_hopVolume;

    /// <summary>Higher values are drawn in front.</summary>
    public int Order { get; set; }

    [Authored] protected AvatarView Picture { get; private set; } = null!;
    [Authored] protected Feedback? LandFeedback { get; private set; }
    [Authored] protected Feedback? SplashFeedback { get; private set; }

    /// <summary>Null while it is in the air.</summary>
    protected SceneObject? Anchor { get; set; }

    public static void SortByOrder(IEnumerable<TrapAvatarView> views)
    {
        foreach (var (index, view) in views.OrderBy(static view => view.Order).Index()) view.Owner.SiblingIndex = index;
    }

    public override void OnLateUpdate()
    {
        if (Anchor != null && Owner.LocalPosition != PlaceOf(Anchor)) Owner.LocalPosition = PlaceOf(Anchor);
    }

    public void Show(TrapEntry entry, SceneObject? anchor)
    {
        Picture.ShowWrapped(entry.IconIndex, entry.FrameIndex);
        m_playerMark.SetActive(entry.IsPlayer);
        Owner.LocalScale = new Vector3(entry.IsPlayer ? m_playerScale : 1);
        m_hopVolume = entry.IsPlayer ? 1 : HopVolumeOfOthers;
        SnapTo(anchor);
    }

    /// <summary>Ends any motion. Without an anchor it is hidden.</summary>
    public virtual void SnapTo(SceneObject? anchor)
    {
        StopAllRoutines();
        Anchor = anchor;
        Owner.SetActive(anchor != null);
        if (anchor != null) Owner.LocalPosition = PlaceOf(anchor);
    }

    /// <summary>Switched off first, so that its idle motions end before their object does.</summary>
    public void Discard()
    {
        Owner.SetActive(false);
        Owner.Destroy();
    }

    protected void PlayHop() => m_hopFeedback?.Play(m_hopVolume);

    protected Vector3 PlaceOf(SceneObject anchor) => Owner.Parent!.ToLocal(anchor.Position);
}
