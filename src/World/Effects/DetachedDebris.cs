namespace Core.Gameplay;

/// <summary>Debris that was left behind by a stage that moved on. It is destroyed with the toy that it came from.</summary>
public sealed class DetachedDebris : Component
{
    public Obstacle? Source { get; set; }

    public override void OnUpdate()
    {
        if (Source == null) Owner.Destroy();
    }
}
