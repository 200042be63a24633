using Engine.Objects;

namespace Foundation.Tweening;

/// <summary>Stands for a group in whichever scene it lives. Without such a group nothing happens.</summary>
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
