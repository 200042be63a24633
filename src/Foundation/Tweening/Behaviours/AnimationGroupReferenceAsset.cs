using Engine.Objects;

namespace Foundation.Tweening;

/// <summary>A reference to an animation group in any scene. Calls do nothing while the group doesn't exist.</summary>
public sealed class AnimationGroupReferenceAsset : DataAsset
{
    public AnimationGroup? Group { get; set; }

    [Callable]
    public void AnimateIn() => Animate(true);

    [Callable]
    public void AnimateOut() => Animate(false);

    [Callable]
    public void Animate(bool isIn)
    {
        if (Group != null) Group.Animate(isIn);
    }
}
